"""The wheels stand still and the passengers clap. Heard once."""
from band import *

song = Song(tempo=92, bars=4, loop=False)
song.play(horn, "A#3+D4 _ _ A#3+D4 C4+E4 _ _ C4+E4 | D4+F#4 _ _ _ D4+G4 _ _ _ | D4+F#4 _ _ _ _ _ . .",
          level=-17, pan=-0.2, room=0.5, force=0.7)
song.play(horn, "F4 _ _ F4 G4 _ _ G4 | A4 _ _ _ B4 _ _ C#5 | D5 _ _ _ _ _ . .", level=-15, pan=0.1, room=0.5, force=0.85)
song.play(bass, "A#1 _ C2 _ | D2 _ A1 _ | D2 _ _ _", level=-15, room=0.1)
song.play(pad, ". | D3+A3+F#4 _ A3+B3+G4 _ | D3+A3+E4+F#4 _ _ .", level=-18, room=0.5)
song.play(bells, ". | . | . A4 D5 F#5 A5 B5 D6 E6 | F#6 . . .", level=-21, pan=0.2, room=0.5, echo=0.3)
song.play(kick, "X . . x X . . x | X . . . X . . x | X . . .", level=-12, room=0.4)
song.play(breeze, ". | . . x _", level=-30, room=0.5)
song.save("Arrival.opus", loudness=-18, echo=2.4)
