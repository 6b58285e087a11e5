"""Something is wrong up there. The worse it is, the faster the heart beats; the hands stay calm. All of it keeps low, and leaves the middle to
voices and alarms."""
from band import *


def clock(song, bars_, level=-27):
    """Somebody counts the seconds."""
    song.play(tap, bars(*["B5 . . . F#5 . . ."] * bars_), level=level, pan=0.35, room=0.3, force=0.5)


# ---- A lamp that should not be lit ----------------------------------------------------------------------------------------------
song = Song(tempo=88, bars=16, voicings={
    "Em9": "G3 B3 D4 F#4", "Cmaj7": "G3 B3 D4 E4", "Am9": "G3 B3 C4 E4", "B7s": "F#3 A3 B3 E4"})
first = "Em9 | _ | Cmaj7 | _ | Am9 | _ | B7s | _"
song.chords(bars(first, first))
song.play(pad, bars(first, first), level=-21, room=0.6, loose=0)
steps = ["{0}2 . {0}2 . . {0}2 . {1}", "{0}2 . {0}2 . . . {1} ."]
walk = bars(*[step.format(root, up) for root, up in (("E", "G2"), ("C", "E2"), ("A", "C3"), ("B", "D3")) for step in steps])
song.play(bass, bars(walk, walk), level=-15, room=0.1, force=0.5)
song.play(guitar, bars(*["1 . . 3 . 2 . . | . 4 . . 3 . . ."] * 8), level=-20, pan=-0.35, room=0.4, force=0.35)
song.play(vibes, bars(*["."] * 8, ". . . . B4 _ . . | . | . . . . E5 _ D5 _ | . | . . . . C5 _ . . | . | . . . . A4 _ B4 _ | ."),
          level=-21, pan=0.2, room=0.6, echo=0.35)
clock(song, 16)
song.play(kick, bars(*["X . . . | X . . x"] * 8), level=-20, room=0.2)
song.save("Watch.opus", loudness=-22)

# ---- An engine has stopped ------------------------------------------------------------------------------------------------------
song = Song(tempo=104, bars=16, voicings={
    "Dm9": "F3 A3 C4 E4", "Bbmaj7": "F3 A3 D4", "Gm6": "G3 A#3 E4", "A7b9": "G3 A#3 C#4 E4"})
round_ = "Dm9 | _ | Bbmaj7 | _ | Gm6 | _ | A7b9 | _"
song.chords(bars(round_, round_))
song.play(pad, bars(round_, round_), level=-21, room=0.5, loose=0)
pulse = "{0} {0} . {0} . {0} {1} {0}"
lows = bars(*[pulse.format(low, high) for low, high in (("D2", "F2"), ("A#1", "D2"), ("G1", "A#1"), ("A1", "C#2")) for _ in (0, 1)])
song.play(bass, bars(lows, lows), level=-14, room=0.05, force=0.6)
song.play(guitar, bars(*["1 3 2 . 4 3 2 ."] * 16), level=-20, pan=-0.4, room=0.3, force=0.4)
song.play(horn, bars(*["."] * 8, "D3 _ _ _ | _ _ _ . | F3 _ _ _ | _ _ D3 _ | E3 _ _ _ | _ _ _ . | C#3 _ _ _ | _ _ E3 _"),
          level=-20, pan=0.2, room=0.6, force=0.45)
clock(song, 16, -26)
song.play(brush, bars(*[". X . X"] * 16), level=-26, pan=0.1, room=0.2)
song.play(kick, bars(*["X . . x X . . ."] * 16), level=-17, room=0.15)
song.save("Pressure.opus", loudness=-21)

# ---- Mayday ---------------------------------------------------------------------------------------------------------------------
song = Song(tempo=124, bars=16, voicings={
    "Cm": "G3 C4 D#4", "Abmaj7": "G3 C4 D#4", "Fm9": "G3 G#3 C4 D#4", "G7b9": "F3 G#3 B3 D4"})
round_ = "Cm | _ | Abmaj7 | _ | Fm9 | _ | G7b9 | _"
song.chords(bars(round_, round_))
song.play(pad, bars(round_, round_), level=-21, room=0.5, loose=0)
drive = "{0} {0} {0} {1} {0} {0} {1} {0}"
lows = bars(*[drive.format(low, high) for low, high in (("C2", "D#2"), ("G#1", "C2"), ("F1", "G#1"), ("G1", "B1")) for _ in (0, 1)])
song.play(bass, bars(lows, lows), level=-14, room=0.05, force=0.75)
song.play(guitar, bars(*["1 2 3 2 1 3 2 3"] * 16), level=-19, pan=-0.4, room=0.25, force=0.5)
song.play(keys, bars(*["1+2+3 . . 1+2+3 . . 1+2+3 . | ."] * 8), level=-21, pan=0.35, room=0.3, force=0.5)
song.play(horn, bars(*["."] * 8, "C3+G3 _ _ . | . . D#3+G3 _ | G#2+D#3 _ _ . | . . C3+G3 _ | F2+C3 _ _ . | . . G#2+C3 _ | G2+D3 _ _ _ | _ _ B2+F3 _"),
          level=-20, pan=0.1, room=0.5, force=0.6)
song.play(shaker, bars(*["X x x x X x x x"] * 16), level=-29, pan=0.3, room=0.1, force=0.6)
song.play(brush, bars(*[". X . X"] * 16), level=-24, room=0.2)
song.play(kick, bars(*["X . X . X . X x"] * 16), level=-16, room=0.1)
song.save("Mayday.opus", loudness=-21)

# ---- A long way to the next runway ----------------------------------------------------------------------------------------------
song = Song(tempo=76, bars=16, voicings={
    "F#m9": "A3 C#4 E4 G#4", "Dmaj9": "A3 C#4 E4 F#4", "Bm11": "A3 D4 E4 F#4", "C#7s": "G#3 B3 C#4 F#4"})
round_ = "F#m9 | _ | Dmaj9 | _ | Bm11 | _ | C#7s | _"
song.chords(bars(round_, round_))
song.play(pad, bars(round_, round_), level=-20, room=0.7, loose=0)
roll = "{0} . {0} {0} . {1} {0} . {0} {1} . {0}"          # in threes, like waves
lows = bars(*[roll.format(low, high) for low, high in (("F#1", "A1"), ("D2", "F#2"), ("B1", "D2"), ("C#2", "E2")) for _ in (0, 1)])
song.play(bass, bars(lows, lows), level=-15, room=0.1, force=0.55)
song.play(guitar, bars(*["1 . 2 . 3 . 4 . 3 . 2 ."] * 16), level=-21, pan=-0.35, room=0.45, force=0.35)
song.play(horn, bars("F#3 _ _ _ | _ _ G#3 _ | A3 _ _ _ | _ _ . . | B3 _ _ A3 | F#3 _ _ . | G#3 _ _ _ | _ _ . .", *["."] * 8), level=-21, pan=0.1, room=0.7, force=0.35)
clock(song, 16, -28)
song.play(kick, bars(*["X . . . . x X . . . . ."] * 16), level=-18, room=0.25)
song.save("Holding.opus", loudness=-22, echo=3)
