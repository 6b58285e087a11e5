"""What keys and numbers sound like. All in D major, like the music under them, and played in the same room."""
from band import *


def clip(name, *parts, step=0.1, room=0.15):
    """Parts as (instrument, notes, level in dB). A step is the time from one note to the next, in seconds."""
    song = Song(tempo=60 / step, bars=1, beats=max(len(text.split()) for _, text, _ in parts), loop=False)
    for instrument, text, level in parts:
        song.play(instrument, text, level, room=room, loose=0)
    song.save(name + ".opus", loudness=-20, echo=0.9)


clip("ButtonClick", (tap, "A4", 0), (tap, "E6", -16), room=0.05)
clip("IngameButtonClick", (tap, "D4 D5", 0), (tap, "D6 A6", -12), step=0.035, room=0.04)
clip("Refused", (tap, "D4 C#4", 0), step=0.07, room=0.04)
clip("Slide", (air, "G4 _ _", 0), room=0.08)
clip("Swoosh", (air, "C5 _ _ _ _ _", 0), room=0.12)
clip("Money", (glass, "F#6 A6 D7", 0), step=0.06)
clip("PremiumCollect", (glass, "A5 B5 D6 E6 F#6 A6 B6 D7", 0), step=0.06, room=0.35)
clip("LevelUp", (vibes, "D5 F#5 A5 C#6 E6 . . . . .", 0),
     (pad, "D4+F#4+A4 _ _ _ _ _ _ _ _ _", -12), (glass, ". . . . . A6 . . . .", -8), room=0.3)
clip("BoxOpens", (tap, ". . . D3+A3 . . D4 . . . . . . .", 0), (air, ". . . . . . C5 _ _ _ . . . .", -9),
     (glass, ". . . . . . . D5 F#5 A5 D6 F#6 . .", -5), (vibes, ". . . . . . . . . . D5+F#5+A5 _ _ _", -9), room=0.3)       # it drops, then its lid
clip("Speaks", (glass, "A5 D6", -2), step=0.09, room=0.12)               # somebody has a word for the pilot
clip("Tick", (tap, "D6", 0), room=0.03)                                  # his time runs out
