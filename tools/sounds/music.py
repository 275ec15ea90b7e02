"""Calm and Tense are two halves of one piece of nearly two minutes: same key, tempo and length, so they sound well at
every mixture. The lobby has a slower piece on the same theme."""
from interface import brass
from synthesis import *

# The bass, then what lies above it, as MIDI notes. Each chord lasts eight beats.
AM, F, C, G = (45, (60, 64, 67, 71)), (41, (57, 60, 64, 67)), (48, (59, 64, 67, 74)), (43, (59, 62, 69, 74))
DM, EM, E = (38, (57, 62, 65, 69)), (40, (59, 64, 67, 71)), (40, (56, 59, 64, 71))
VERSE, CHORUS, BRIDGE = (AM, F, C, G), (F, G, AM, EM), (DM, AM, F, E)

# Notes with their length in beats, eight beats to a line; 0 is a rest.
VERSE_THEME = ((69, 3), (72, 1), (76, 3), (74, 1),
               (72, 3), (69, 1), (72, 4),
               (67, 2), (72, 2), (76, 2), (79, 2),
               (74, 6), (0, 2))
CHORUS_THEME = ((77, 2), (76, 1), (72, 1), (69, 4),
                (79, 2), (77, 1), (74, 1), (71, 4),
                (72, 2), (76, 2), (81, 3), (79, 1),
                (76, 6), (0, 2))
BRIDGE_THEME = ((74, 4), (77, 4), (76, 4), (72, 4), (69, 4), (72, 4), (71, 4), (68, 4))

# Chords, theme, and how much goes on from 0 to 2.
MATCH = ((VERSE, None, 0), (VERSE, VERSE_THEME, 1), (CHORUS, CHORUS_THEME, 2),
         (BRIDGE, None, 0), (BRIDGE, BRIDGE_THEME, 1), (CHORUS, CHORUS_THEME, 2))
LOBBY = ((VERSE, None, 0), (VERSE, VERSE_THEME, 1), (BRIDGE, None, 2), (CHORUS, CHORUS_THEME, 1))

ARPEGGIOS = ((0, None, None, 2, None, None, 3, None, None, None, 1, None, 2, None, None, None),
             (0, 2, 3, 1, None, 2, 0, None, 3, 1, None, 2, 0, None, 1, None),
             (0, 1, 2, 3, 2, 1, 2, None, 0, 1, 2, 3, 2, 3, 1, 2))


class Track:
    """A stereo loop, in which places count in beats."""

    def __init__(self, sections, beat):
        self.sections, self.beat = sections, beat
        self.seconds = len(sections) * 32 * beat
        self.sides = np.zeros((len(times(self.seconds + 8)), 2))

    def add(self, at, sound, volume, pan=0.0):
        self.sides[round(at * self.beat * RATE):][:len(sound)] += np.outer(sound * volume, (min(1 - pan, 1), min(1 + pan, 1)))

    def chords(self):
        for number, (chords, _, energy) in enumerate(self.sections):
            for index, (bass, notes) in enumerate(chords):
                yield number * 32 + index * 8, bass, notes, energy

    def add_themes(self, instrument, volume):
        for number, (_, theme, _) in enumerate(self.sections):
            at = number * 32
            for note, beats in theme or ():
                if note:
                    self.add(at, instrument(note, beats * self.beat), volume)
                at += beats

    def finish(self, echo):
        """With what still sounds beyond its end."""
        return np.stack([room(side, 2.2, echo) for side in self.sides.T], axis=1)


def flute(note, seconds):
    return swell(tone(hertz(note) * (1 + 0.004 * tone(5, seconds + 0.2)), seconds + 0.2, (1, 0.25, 0.1)), 0.12, 0.4)


def calm(sections, beat):
    track = Track(sections, beat)
    for at, bass, notes, energy in track.chords():
        length = 8 * beat + 1.6
        for i, note in enumerate(notes):
            for detune in (-0.04, 0.05):
                track.add(at, swell(tone(hertz(note + detune - 12), length, SOFT), 1.6, 1.6), 0.07, (i - 1.5) * 0.4 + detune * 4)
        for step, pick in enumerate(ARPEGGIOS[energy]):
            if pick is not None:
                track.add(at + step / 2, decay(tone(hertz(notes[pick] + 12), 1.2, BELL)), 0.1, (step % 3 - 1) * 0.6)
        track.add(at, swell(tone(hertz(bass), 8 * beat + 0.4, (1, 0.3)), 0.4, 0.8), 0.14)
    track.add_themes(flute, 0.12)
    # It begins and ends in silence. A held chord at the seam would tick there, since encoding changes its two halves in
    # different ways, and the music would start with the end of a note.
    whole = track.finish(0.5)[:len(times(track.seconds))]
    return whole * swell(np.ones(len(whole)), 1 / RATE, 2.5)[:, None]


def tense():
    track = Track(MATCH, 0.6)
    kick = drive(decay(tone(glide(190, 48, 0.3, 10), 0.3)), 2)
    for at, bass, notes, energy in track.chords():
        for beat in ((0, 2.5, 4, 6.5), (0, 1.75, 2, 4, 5.75, 6), (0, 1, 2, 3, 3.75, 4, 5, 6, 7))[energy]:
            track.add(at + beat, kick, 0.4)
        is_last_bar = at % 32 == 24
        for beat in ((3, 7), (1, 3, 5, 7), (1, 3, 5, 7))[energy] + ((6.5, 7.25, 7.5, 7.75) if is_last_bar else ()):
            track.add(at + beat, mix(decay(noise(0.2, 700, 7000)), decay(tone(glide(260, 180, 0.12), 0.12)) * 0.6), 0.36)
        for step in range(0, 32, 1 if energy else 2):
            track.add(at + step / 4, decay(noise(0.05, 6000, 14000)), 0.11 if step % 4 == 2 else 0.05, 0.3)
        for step in range(32):
            note = bass + (12 if step % 8 in (3, 6) else 0)
            track.add(at + step / 4, decay(tone(hertz(note), 0.24, SAW)), 0.2)
        for step in (0, 3, 6, 8, 11, 14) if energy else (0, 8):
            for note, pan in zip(notes, (0, -0.7, 0.7)):
                track.add(at + step / 2, decay(tone(hertz(note), 0.4, SAW)), 0.06, pan)
    track.add_themes(lambda note, seconds: brass(note - 12, seconds), 0.2)
    return wrap(track.finish(0.2), track.seconds)  # the drums drown its seam


PIECES = {
    'Calm': (-27, lambda: calm(MATCH, 0.6)),
    'Tense': (-25, tense),
    'Lobby': (-26, lambda: calm(LOBBY, 0.72)),
}
