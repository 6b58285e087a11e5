"""A small band, the room it plays in, and how its music is written down.

    song = Song(tempo=75, bars=2)
    song.play(vibes, "A4 . D5 _ | F#5 _ _ .", level=-9, pan=0.2)
    song.save("Evening.opus", loudness=-20)

A bar lies between two | and is shared evenly by what stands in it: notes (C4 is the middle C, + joins those struck together), _ for
"hold on" and . for a rest. Numbers are notes of the chord that song.chords names for that moment, counted from below and on through
the next octave.

The tape is a ring: what rings on after its end is heard at its beginning. So music loops without a seam. With loop=False the tape is
longer than what is written, and cut where nothing is heard any more.
"""
import functools
import pathlib
import re
import subprocess
import sys
import zlib

import numpy as np

RATE = 48000                                          # samples a second, as in every Opus file


def bars(*texts):
    return " | ".join(texts)


def hertz(note):
    """"A4" is 440, and a drum has no pitch: x, or X when it is hit harder."""
    if note in "xX":
        return 0
    name, octave = re.fullmatch(r"([A-G][#b]?)(-?\d)", note).groups()
    step = "C D EF G A B".index(name[0]) + name.count("#") - name.count("b")
    return 440 * 2 ** ((step - 9) / 12 + int(octave) - 4)


def seconds(length):
    return np.arange(int(length * RATE)) / RATE


def fitting(n):
    """The next length whose spectrum is found quickly: no prime beyond 7 divides it. Others take up to twenty times as long."""
    while pow(2 * 3 * 5 * 7, 25, n): n += 1
    return n


def filtered(sound, gain, size=None):
    """gain(hertz) says how much is left of each frequency. The sound is a ring if `size` is its length."""
    n, size = sound.shape[-1], size or fitting(sound.shape[-1])
    return np.fft.irfft(np.fft.rfft(sound, size) * gain(np.fft.rfftfreq(size, 1 / RATE)), size)[..., :n]


def sine(cycles):
    return np.sin(np.float32(2 * np.pi) * (cycles - np.floor(cycles)).astype(np.float32))


def noise(length, low, high, seed=1):
    """Hiss between two frequencies, with soft edges."""
    def band(f): return 1 / np.sqrt((1 + (low / np.maximum(f, 1e-3)) ** 6) * (1 + (f / high) ** 6))
    hiss = filtered(np.random.default_rng(seed).standard_normal(int(length * RATE)), band)
    return (hiss / hiss.std()).astype(np.float32)


def ringing(hz, length, partials):
    """Partials as (times the pitch, strength, seconds to fade to a third)."""
    ratios, levels, fades = np.array([partial for partial in partials if hz * partial[0] < 16000]).T[..., None]

    # A fading tone is a number to the power of time, so few moments and the short steps between them give all others.
    tone = 2j * np.pi * hz * ratios - 1 / fades
    n, step = int(length * RATE), 256
    moments = levels * np.exp(tone * np.arange(0, n, step) / RATE)
    between = np.exp(tone * np.arange(step) / RATE)
    return (moments.T @ between).imag.reshape(-1)[:n].astype(np.float32)


# ---- The instruments: a frequency, how long the note is held, how hard it is struck (0 to 1) ----------------------------------
def edge(sound, attack, held, release):
    """Lets a sound rise softly and end when the note does."""
    rise = np.sin(np.linspace(0, np.pi / 2, int(attack * RATE), dtype=np.float32)) ** 2
    fall = np.cos(np.linspace(0, np.pi / 2, int(release * RATE), dtype=np.float32)) ** 2
    sound = np.atleast_2d(sound)[:, :int(held * RATE) + len(fall)].astype(np.float32)
    sound[:, :len(rise)] *= rise[:sound.shape[1]]
    sound[:, -len(fall):] *= fall[-sound.shape[1]:]
    return sound


def vibes(hz, held, force):
    fade = 1.5 * (440 / hz) ** 0.5
    bar = ringing(hz, 3.5, [(1, 1, fade), (3.99, 0.25 * force, fade / 5), (9.8, 0.08 * force, fade / 20)])
    motor = 0.1 * sine(4.2 * seconds(3.5))            # turns the sound gently from side to side
    return edge(np.stack([bar * (1 + motor), bar * (1 - motor)]), 0.003, 2.3, 1.2)


def keys(hz, held, force):
    """An electric piano: a struck tine that growls a little when it is hit harder."""
    t = seconds(held + 0.4)
    fade = 1.6 * (262 / hz) ** 0.5
    growl = (0.3 + force) * np.exp(-t / 0.5) * np.sin(2 * np.pi * hz * t) / (2 * np.pi)
    tine = 0.05 * force * np.exp(-t / 0.07).astype(np.float32) * sine(hz * 7.02 * t)
    sway = 0.15 * sine(3.1 * t)                       # from speaker to speaker
    return edge((np.exp(-t / fade).astype(np.float32) * sine(hz * t + growl) + tine) * np.stack([1 + sway, 1 - sway]), 0.004, held, 0.35)


def guitar(hz, held, force):
    """Nylon strings, plucked near the sound hole and left ringing."""
    held = float(np.clip(held, 0.9, 2.6))
    overtones = [(k * (1 + 0.00004 * k * k), np.sin(np.pi * k * 0.21) / k ** (1.5 - 0.4 * force), 1.3 * (196 / hz) ** 0.4 / (1 + 0.22 * k))
                 for k in range(1, 16)]
    return edge(ringing(hz, held + 0.3, overtones), 0.003, held, 0.25)


def bass(hz, held, force):
    rows = [(1, 1, 1.6), (2, 0.35, 0.7), (3, 0.16, 0.35), (4, 0.06, 0.2)]
    return edge(ringing(hz, held + 0.12, rows), 0.012, held, 0.1)


@functools.cache
def choir(hz):
    """Many voices at once: every overtone is a narrow band of the spectrum with random phases. Repeats without a seam."""
    n = 2 ** 18
    f = np.fft.rfftfreq(n, 1 / RATE)
    strength = np.zeros(len(f))
    for k in range(1, int(9000 / hz) + 1):
        at, width = hz * k, hz * k * 0.005 + 0.3
        near = slice(*np.searchsorted(f, [at - 4 * width, at + 4 * width]))
        strength[near] += np.exp(-0.5 * ((f[near] - at) / width) ** 2) / width ** 0.5 / k ** 1.3 / (1 + (at / 1500) ** 1.6)
    dice = np.random.default_rng(int(hz * 100))
    voices = np.fft.irfft(strength * np.exp(2j * np.pi * dice.random((2, len(f)))), n)
    voices = voices + 0.3 * voices[::-1]             # wide, but one choir
    return np.tile((voices / voices.std() / 2.5).astype(np.float32), 3)


def pad(hz, held, force):
    return edge(choir(hz), held * 0.15, held, held * 0.25)


def glass(hz, held, force):
    """A clink."""
    return edge(ringing(hz, 0.5, [(1, 1, 0.1), (2.71, 0.3 * force, 0.05), (5.1, 0.12 * force, 0.02)]), 0.001, 0.3, 0.2)


def bells(hz, held, force):
    return edge(ringing(hz, 3, [(1, 1, 1.1), (2.002, 0.12, 0.7), (4.1, 0.22 * force, 0.16), (6.3, 0.08 * force, 0.05)]), 0.002, 2.2, 0.8)


def flute(hz, held, force):
    t = seconds(held + 0.3)
    waver = 0.05 * np.clip((t - 0.4) / 0.8, 0, 1) * sine(5.1 * t)                      # comes in once the note stands
    tone = sine(hz * t + waver) + 0.22 * sine(2 * (hz * t + waver)) + 0.06 * sine(3 * (hz * t + waver))
    swell = 0.7 + 0.3 * np.sin(np.pi * np.clip(t / held, 0, 1)) + 1.5 * waver
    return edge(tone * swell + 0.03 * noise(held + 0.3, hz, 4 * hz), 0.14, held, 0.3)


def breeze(hz, held, force):
    return edge(noise(held + 1, 500, 6000, int(held * 1000)), held * 0.6, held * 0.6, held * 0.4 + 1)


def horn(hz, held, force):
    """One in the middle, and two beside him who never quite agree. The louder, the brighter."""
    t = seconds(held + 0.5)
    breath = np.minimum(t / 0.09, 1) ** 0.7 * (0.75 + 0.25 * np.exp(-t / 0.3)) * np.clip((held + 0.45 - t) / 0.45, 0, 1)
    breath = (breath * force).astype(np.float32)
    players = []
    for tune in (1, 0.998, 1.0025):
        cycles = hz * tune * t + 0.04 * np.sin(2 * np.pi * 4.7 * tune * t) * np.clip(t - 0.4, 0, 1)
        first = breath ** 0.35 * np.exp(2j * np.pi * cycles)
        tone = 0
        for k in range(9, 0, -1): tone = (tone + k ** -0.8) * first                    # overtones are its powers
        players.append(breath ** 0.7 * tone.imag)
    return edge(np.array([[0.8, 0.18, 0.05], [0.8, 0.05, 0.18]], np.float32) @ players, 0.02, held, 0.5)


def tap(hz, held, force):
    """A finger on wood."""
    return edge(ringing(hz, 0.2, [(1, 1, 0.028), (2.76, 0.25 * force, 0.009), (5.4, 0.1 * force, 0.004)]), 0.002, 0.1, 0.1)


def air(hz, held, force):
    """A gust that passes from left to right, higher in its middle."""
    t = seconds(held)
    gust = np.zeros((2, len(t)), np.float32)
    for i, at in enumerate(np.linspace(0, 1, 14)):
        pitch = hz * (1 + 3 * np.sin(np.pi * at))
        passes = np.exp(-0.5 * ((t / held - 0.12 - 0.7 * at) / 0.06) ** 2) * np.sin(np.pi * (0.1 + 0.8 * at))
        puff = noise(held, pitch * 0.8, pitch * 1.25, i + 1) * passes
        gust += np.outer([np.cos(at * np.pi / 2), np.sin(at * np.pi / 2)], puff).astype(np.float32)
    return edge(gust, held * 0.1, held * 0.7, held * 0.3)


def kick(hz, held, force):
    t = seconds(0.5)
    return edge(np.exp(-t / 0.13) * np.sin(2 * np.pi * (48 * t + 1.2 * (1 - np.exp(-t / 0.025)))), 0.004, 0.3, 0.2)


def shaker(hz, held, force):
    t = seconds(0.16)
    return noise(0.16, 4500, 9500, int(force * 1000)) * np.minimum(t / 0.02, 1) * np.exp(-np.maximum(t - 0.02, 0) / 0.028)


def brush(hz, held, force):
    t = seconds(0.45)
    return noise(0.45, 900, 5000, int(force * 1000)) * np.sin(np.clip(t / 0.45, 0, 1) ** 0.45 * np.pi) ** 2


# ---- The tape ------------------------------------------------------------------------------------------------------------------
class Song:
    def __init__(self, tempo, bars, beats=4, swing=0.0, voicings={}, loop=True):
        self.beat, self.beats, self.swing = 60 / tempo, beats, swing                   # seconds; beats of a bar; of a beat
        self.loop = loop
        self.length = round((bars * beats * self.beat + (0 if loop else 5)) * RATE)
        self.dry, self.wet = np.zeros((2, 2, self.length), np.float32)
        self.dice = np.random.default_rng(1)
        self.voicings = {name: notes.split() for name, notes in voicings.items()}
        self.harmony = []                             # the chords in their order: (beat, notes)

    def chords(self, text):
        self.harmony = [(at, self.voicings[names[0]]) for at, _, names in self.events(text)]

    def events(self, text):
        """(beat, beats long, names) of every note."""
        found = []
        for bar, slots in enumerate(text.split("|")):
            slots = slots.split()
            for i, slot in enumerate(slots):
                length = self.beats / len(slots)
                if slot != "_":
                    found.append([bar * self.beats + i * length, length, slot.split("+")])
                elif found:
                    found[-1][1] += length
        return [event for event in found if event[2] != ["."]]

    def pitches(self, at, names):
        for name in names:
            if name.isdigit():
                octave, i = divmod(int(name) - 1, len(self.chord(at)))
                yield hertz(self.chord(at)[i]) * 2 ** octave
            else:
                yield from map(hertz, self.voicings.get(name, [name]))

    def chord(self, at):
        return next(notes for begin, notes in reversed(self.harmony) if begin <= at + 1e-6)

    def play(self, instrument, text, level=0.0, pan=0.0, room=0.3, force=0.6, loose=0.006, echo=0.0):
        """Level in dB, pan from -1 left to 1 right, room and echo 0 to 1, loose: seconds off the beat, as people play."""
        part = np.zeros((2, self.length), np.float32)
        sides = np.array([[np.cos((pan + 1) * np.pi / 4)], [np.sin((pan + 1) * np.pi / 4)]], np.float32) * 10 ** (level / 20) * 2 ** 0.5
        for at, length, names in self.events(text):
            late = self.swing * self.beat * (1 - abs(at % 1 * 2 - 1))                  # the second half of each beat comes later
            hit = float(np.clip(force * (1 if names != ["x"] else 0.6) + self.dice.normal(0, 0.05), 0.05, 1))
            begin = at * self.beat + late + abs(self.dice.normal(0, loose))
            for hz in self.pitches(at, names):
                sound = instrument(hz, length * self.beat, hit) * (hit / force)
                add(part, sound * sides, round(begin * RATE))
                begin += loose                        # fingers don't land together
        self.dry += part
        self.wet += part * room
        for i in range(1, 5 if echo else 0):          # from side to side, one and a half beats apart
            self.wet += np.roll(part[::(-1) ** i], round(i * 1.5 * self.beat * RATE), 1) * echo ** i

    def save(self, name, loudness, echo=2.2):
        """Adds the room, which is silent again after so many seconds, and sets the loudness in LUFS; without a loop, that of the body."""
        sound = self.dry + answer(self.wet, echo)
        if self.loop:
            sound = steady(sound)
        else:
            last = np.flatnonzero(abs(sound).max(0) > abs(sound).max() / 300)[-1] / RATE
            sound = edge(sound, 0.001, last * 0.8, last * 0.2)
        write(sound * 10 ** ((loudness - lufs(sound, 0.4 if self.loop else 0.05)) / 20), name, self.loop)


def add(ring, sound, at):
    while sound.shape[1]:
        at %= ring.shape[1]
        now, sound = np.split(sound, [ring.shape[1] - at], 1)
        ring[:, at:at + now.shape[1]] += now
        at = 0


def answer(sound, echo):
    """What comes back from a hall that is silent again after so many seconds. The sound is a ring, and so is this."""
    n = sound.shape[1]
    clap = room(min(n, int(echo * 1.1 * RATE)), echo)[:len(sound)]
    size = fitting(n + clap.shape[1])
    ring = np.zeros(sound.shape)
    add(ring, np.fft.irfft(np.fft.rfft(sound, size) * np.fft.rfft(clap, size), size), 0)
    return ring


@functools.cache
def room(length, echo):
    """What a hall makes of a single clap: hiss that dies away, the high tones first."""
    t = np.arange(length) / RATE
    f = np.fft.rfftfreq(length, 1 / RATE)
    dice = np.random.default_rng(7)
    hiss = np.fft.rfft(dice.standard_normal((2, length)))
    clap = np.zeros((2, length))
    edges = [50, 200, 500, 1200, 2500, 5000, 9000]
    for low, high, dies in zip(edges, edges[1:], [0.9, 1, 1, 0.85, 0.6, 0.35]):
        band = np.fft.irfft(hiss * ((f >= low) & (f < high)), length)
        clap += band * 10 ** (-3 * t / (echo * dies)) * (0.5 if low == 50 else 1)
    clap *= np.clip((t - 0.012) / 0.03, 0, 1)                              # the walls are some metres away
    clap = clap + 0.2 * clap[::-1]
    return clap / np.sqrt((clap ** 2).sum(1, keepdims=True))


def steady(sound, window=1.5, ratio=0.35):
    """Turns loud passages down and quiet ones up, slowly, so that nobody notices."""
    n = sound.shape[1]
    step = 480                                        # samples: a hundredth of a second
    power = np.add.reduceat((sound ** 2).sum(0), np.arange(0, n, step)) / step + 1e-9
    bell = np.exp(-0.5 * (np.fft.fftfreq(len(power)) * len(power) / (window * RATE / step)) ** 2)
    power = np.fft.irfft(np.fft.rfft(power) * np.fft.rfft(bell / bell.sum()), len(power))
    gain = (power.mean() / np.maximum(power, power.mean() / 30)) ** (0.5 * ratio)
    return sound * np.interp(np.arange(n), np.arange(len(gain)) * step + step / 2, gain, period=n)


@functools.cache
def ear():
    """Frequencies, and how much of each it hears (ITU-R BS.1770)."""
    f = np.linspace(0, 0.5, 2 ** 16)
    z = np.exp(-2j * np.pi * f)
    shelf = (1.53512485958697 - 2.69169618940638 * z + 1.19839281085285 * z ** 2) / (1 - 1.69065929318241 * z + 0.73248077421585 * z ** 2)
    low = (1 - 2 * z + z ** 2) / (1 - 1.99004745483398 * z + 0.99007225036621 * z ** 2)
    return f * RATE, abs(shelf * low)


def lufs(sound, block=0.4):
    """Loudness as broadcasters measure it: the ear's weighting, then blocks, without the silent ones."""
    n, size = sound.shape[1], int(block * RATE)
    heard = filtered(sound, lambda f: np.interp(f, *ear()))
    total = np.concatenate([[0], np.cumsum((heard ** 2).sum(0))])
    begins = np.arange(0, max(n - size, 0) + 1, size // 4)
    power = (total[np.minimum(begins + size, n)] - total[begins]) / size
    power = power[power > 10 ** -6.93]
    power = power[power > power.mean() / 10]
    return -0.691 + 10 * np.log10(power.mean())


def write(sound, name, loop):
    """As an Opus file, in the folder that the script was given."""
    lead = RATE // 5 if loop else 0                   # the encoder comes out of silence: it needs a moment to find into a loop
    sound = np.concatenate([sound[:, sound.shape[1] - lead:], sound], 1)
    samples = np.round(sound.T * 32767).clip(-32768, 32767).astype("<i2").tobytes()
    serial = zlib.crc32(name.encode()) >> 1           # the encoder would throw dice, and no two builds were the same
    opus = subprocess.run(["opusenc", "--quiet", "--music", "--raw", "--raw-rate", str(RATE), "--raw-chan", str(len(sound)),
                           "--bitrate", str(24 + 24 * len(sound)), "--serial", str(serial), "-", "-"],
                          input=samples, stdout=subprocess.PIPE, check=True).stdout
    pathlib.Path(sys.argv[1], name).write_bytes(skip(opus[:47], lead) + opus[47:])


def skip(page, samples):
    """The first page of the file, changed so that players leave out this much more of the beginning."""
    page = bytearray(page)
    page[38:40] = (int.from_bytes(page[38:40], "little") + samples).to_bytes(2, "little")
    page[22:26] = bytes(4)                            # its checksum, which leaves itself out
    check = 0
    for byte in page:
        check ^= byte << 24
        for _ in range(8):
            check = check << 1 ^ (0x104C11DB7 if check >> 31 else 0)
    page[22:26] = check.to_bytes(4, "little")
    return bytes(page)
