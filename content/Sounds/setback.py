"""That went wrong. Nobody says much, and somebody puts the kettle on. Heard once."""
from band import *

song = Song(tempo=72, bars=4, loop=False)
song.play(keys, "F#3+A3+D4 _ _ E4 | D3+G3+B3 _ _ A3 | E3+G3+D4 _ _ C#4 | A3+D4+F#4 _ _ .", level=-16, pan=-0.2, room=0.4, force=0.35)
song.play(horn, ". F#4 E4 D4 | B3 _ _ . | . G3 A3 B3 | A3 _ _ .", level=-18, pan=0.15, room=0.6, force=0.4)
song.play(bass, "B1 _ _ _ | G1 _ _ _ | E2 _ A1 _ | D2 _ _ .", level=-15, room=0.1)
song.play(pad, "F#3+D4 _ _ _ | G3+B3+D4 _ _ _ | G3+B3 _ G3+C#4 _ | F#3+A3+E4 _ _ _", level=-21, room=0.6)
song.play(vibes, ". | . | . | . . A4 D5 _ _ . .", level=-21, pan=0.3, room=0.6, echo=0.3)
song.save("Setback.opus", loudness=-19, echo=2.8)
