"""The map at night: a wide country, a few lights, and time to think where to go."""
from band import *

song = Song(tempo=64, bars=24, voicings={
    "Cmaj9": "E3 B3 D4 F#4", "G69": "D3 A3 B3 E4", "Am11": "C3 G3 D4 E4", "Em11": "D3 G3 B3 E4", "D9s": "C3 G3 A3 E4",
    "Ebmaj9": "D3 G3 A#3 F4", "F69": "C3 A3 D4 G4", "G69'": "D3 B3 E4 A4"})

plain = "Cmaj9 | _ | G69 | _ | Am11 | _ | Em11 | D9s"
hills = "Ebmaj9 | _ | F69 | _ | G69' | _ | Em11 | D9s"
song.chords(bars(plain, hills, plain))
song.play(pad, bars(plain, hills, plain), level=-18, room=0.6, loose=0)

deep = "C2 _ _ G2 | C3 _ _ . | B1 _ _ G2 | D3 _ _ . | A1 _ _ G2 | C3 _ _ . | E2 _ _ B2 | D2 _ _ A2"
deep_hills = "D#2 _ _ A#2 | D3 _ _ . | F2 _ _ C3 | D3 _ _ . | G2 _ _ D3 | B2 _ _ . | E2 _ _ B2 | D2 _ _ A2"
song.play(bass, bars(deep, deep_hills, deep), level=-15, room=0.2)

lights = "9 . 7 . 6 . . 8 | . 7 . 9 . 6 . . | . 5 . 10 . 7 . 8 | . . 7 . 9 . . ."
song.play(bells, bars(*[lights] * 6), level=-18, pan=0.3, room=0.5, force=0.6, echo=0.45)
song.play(guitar, bars(*["1 . 2 . 3 . 4 . | 3 . 2 . . . . ."] * 12), level=-18, pan=-0.35, room=0.4, force=0.3)
song.play(flute, bars(""". . B4 _ | D5 _ _ _ | _ . A4 _ | B4 _ _ _ | . . A4 C5 | E5 _ D5 _ | B4 _ _ _ | _ _ . .""",
                      """. . D5 _ | F5 _ _ _ | _ . G5 _ | A5 _ G5 _ | D5 _ _ _ | _ _ . . | . | .""",
                      """. | . | . . A4 _ | B4 _ D5 _ | _ _ G4 _ | _ _ . . | . . F#4 _ | E4 _ _ ."""), level=-19, room=0.6, echo=0.3)

song.play(breeze, bars(*["x _ _ _ | _ _ _ _"] * 12), level=-37, pan=-0.4, room=0.5)
song.play(breeze, bars(". . x _ | _ _ _ _ | _ _ . .", *[". . x _ | _ _ _ _ | _ _ . . | ."] * 5), level=-37, pan=0.4, room=0.5)

song.save("Chart.opus", loudness=-15, echo=3.4)
