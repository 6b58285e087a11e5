"""Evening in the hangar: the lamps are on, the last machine is in, and nobody is in a hurry."""
from band import *

song = Song(tempo=75, bars=32, swing=0.07, voicings={
    "Dmaj9": "F#3 A3 C#4 E4", "Bm11": "F#3 A3 D4 E4", "Gmaj9": "F#3 A3 B3 D4", "A13s": "G3 B3 D4 F#4",
    "F#m7": "E3 A3 C#4 F#4", "Bm9": "D3 A3 C#4 F#4", "Em9": "D3 G3 B3 F#4", "A13": "C#3 G3 B3 F#4",
    "Gmaj9'": "B3 D4 F#4 A4", "Gm69": "A#3 D4 E4 A4", "F#m7'": "A3 C#4 E4 F#4", "B7b9": "A3 C4 D#4 F#4",
    "Em9'": "G3 B3 D4 F#4", "C9": "G3 A#3 D4 E4"})

verse = "Dmaj9 | Bm11 | Gmaj9 | A13s | F#m7 | Bm9 | Em9 | Em9 A13"
bridge = "Gmaj9' | Gm69 | F#m7' | B7b9 | Em9' | C9 | Dmaj9 | A13s"
song.chords(bars(verse, verse, bridge, verse))
rest = bars(*["."] * 8)

# Four bars each
comping = ["1+2+3+4 _ . . . 2+3+4 _ . | . . 1+2+3+4 _ _ _ . . | 1+2+3+4 _ . . . 2+3+4 _ . | . . 1+2+3+4 _ . . 3+4 .",
           ". . 1+2+3+4 _ _ . 3+4 . | . . 1+2+3+4 _ _ _ . . | . . 1+2+3+4 _ _ . 3+4 . | 1+2+3+4 _ _ _ 3+4 _ 2 _"]
walk = """D2 _ _ A2 _ _ D2 _ | B1 _ _ F#2 _ _ B1 _ | G2 _ _ D2 _ _ G2 _ | A2 _ _ E2 _ _ A2 _ |
          F#2 _ _ C#2 _ _ F#2 _ | B1 _ _ F#2 _ _ B1 _ | E2 _ _ B1 _ _ E2 _ | A2 _ _ _ A1 _ C#2 _"""
walk_bridge = """G2 _ _ D2 _ _ G2 _ | G2 _ _ D2 _ _ G2 _ | F#2 _ _ C#2 _ _ F#2 _ | B1 _ _ F#2 _ _ B1 _ |
                 E2 _ _ B1 _ _ E2 _ | C2 _ _ G2 _ _ C2 _ | D2 _ _ A2 _ _ D2 _ | A2 _ _ _ A1 _ _ _"""

song.play(pad, bars(verse, verse, bridge, verse), level=-21, room=0.5, loose=0)
song.play(keys, bars(". | . | . | .", comping[1], *comping * 3), level=-20.5, pan=-0.25, room=0.25, force=0.45)
song.play(bass, bars(walk, walk, walk_bridge, walk), level=-16, room=0.05)

picking = "1 . 3 . 4 2 . 3 | . . 2 . 4 3 . ."
song.play(guitar, bars(*[picking] * 4), level=-18, pan=0.35, room=0.35, force=0.4)
song.play(vibes, bars(rest, """
    . . A4 B4 C#5 . . E5 | _ _ _ D5 _ _ . . | . . D5 E5 F#5 . . A5 | _ _ _ F#5 _ E5 _ . |
    . . C#5 E5 _ . . A5 | _ _ _ F#5 _ _ . . | . . E5 F#5 D5 . . B4 | _ _ _ A4 _ _ . .""", rest, """
    . . A4 B4 C#5 . . E5 | _ _ _ D5 _ _ . . | . | . . D5 E5 F#5 _ E5 _ |
    C#5 _ _ _ _ _ . . | . . . . A4 _ B4 _ | D5 _ _ _ _ B4 _ _ | A4 _ _ _ . . . ."""), level=-17.5, pan=0.15, room=0.4, echo=0.35)
song.play(guitar, bars(rest, rest, """
    F#5 _ _ A5 _ _ F#5 _ | E5 _ _ G5 _ _ E5 _ | C#5 _ _ E5 _ _ C#5 _ | D#5 _ _ F#5 _ _ C5 _ |
    B4 _ _ D5 _ F#5 _ _ | E5 _ _ D5 _ A#4 _ _ | A4 _ _ _ _ _ . . | ."""), level=-14, pan=-0.1, room=0.4, echo=0.3)

song.play(shaker, bars(*["x X x X x X x X"] * 32), level=-28.5, pan=0.35, room=0.15, force=0.6)
song.play(brush, bars(rest, *[". X . X"] * 24), level=-28, pan=-0.2, room=0.2)
song.play(kick, bars(". | . | . | .", *["X . . x . . . ."] * 28), level=-19, room=0.05)

song.save("Evening.opus", loudness=-15)
