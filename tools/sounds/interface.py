"""Buttons, notices and the announcements of a match. All are in the key of the music.

Good news rises and is played by bells or brass, bad news falls and is played low; the greater the deed, the more notes.
"""
from battle import explosion, thump
from synthesis import *


def blip(note, seconds=0.09):
    return decay(tone(hertz(note), seconds, SOFT), 2)


def bell(note, seconds=0.6):
    return decay(tone(hertz(note), seconds, BELL))


def brass(note, seconds=0.22):
    voices = sum(tone(hertz(note + detune), seconds, SAW) for detune in (-0.07, 0.06, -12))
    return swell(band(voices, 120, 2600), 0.025, seconds * 0.6) / 2


def run(instrument, notes, step, last=None):
    """One note after the other; the last one may be held for `last` seconds."""
    return mix(*((i * step, instrument(note, last) if last and i == len(notes) - 1 else instrument(note))
                 for i, note in enumerate(notes)))


def fanfare(notes, chord=(), step=0.12, held=0.7):
    end = (len(notes) - 1) * step
    return room(mix(run(brass, notes, step, held), (end, thump(200, 55, 0.4) * 0.5),
                    *((end, brass(note, held) * 0.6) for note in chord)), 0.8, 0.4)


def chime(notes, step=0.09):
    return room(run(bell, notes, step), 0.5, 0.3)


def tick():
    return decay(noise(0.015, 1500, 6000))


SOUNDS = {
    'Click': (-32, lambda: mix(tick(), blip(81, 0.05))),
    'Confirm': (-26, lambda: mix(tick(), run(blip, (76, 81), 0.06, 0.16))),
    'Abort': (-28, lambda: run(blip, (76, 69), 0.06, 0.14)),
    'Back': (-31, lambda: mix(tick(), blip(69, 0.08))),
    'Tab': (-32, lambda: mix(tick(), blip(79, 0.06))),
    'Filter': (-33, lambda: mix(tick(), blip(84, 0.04))),
    'Error': (-26, lambda: mix(*((at, swell(tone(hertz(52), 0.08, SQUARE), 0.005, 0.02)) for at in (0, 0.11)))),
    'Claim': (-22, lambda: chime((81, 84, 88, 93, 96), 0.05)),
    'LevelUp': (-18, lambda: mix(fanfare((60, 64, 67, 72), (64, 67), held=1), (0.36, chime((84, 88, 91, 96), 0.07) * 0.4))),
    'MenuOpen': (-31, lambda: swell(sweep(700, 2400, 0.16), 0.1, 0.06)),
    'Swipe': (-34, lambda: swell(sweep(2600, 1000, 0.14), 0.04, 0.1)),
    'LongTouch': (-32, lambda: decay(tone(glide(520, 780, 0.12), 0.12, SOFT), 1)),
    'NotificationLobby': (-25, lambda: chime((84, 88))),
    'NotificationMatch': (-25, lambda: chime((81, 88))),
    'PopUp': (-28, lambda: chime((76, 81), 0.04)),
    'MatchMaking': (-21, lambda: fanfare((57, 64, 69), (64,), 0.1, 0.5)),
    'CapturedLocation': (-21, lambda: chime((72, 76, 79))),
    'ControlPointComplete': (-20, lambda: chime((72, 76, 79, 84))),
    'Research': (-22, lambda: mix(run(blip, (69, 72, 76, 81, 84), 0.045), (0.24, chime((88,))))),
    'Ping': (-21, lambda: mix(*((i * 0.16, bell(88, 0.3) * 0.4 ** i) for i in range(3)))),
    'Victory': (-16, lambda: mix(fanfare((60, 60, 60, 65), (57, 60), 0.14, 0.5),
                                 (0.95, fanfare((67, 69, 71, 72), (60, 64, 67), 0.14, 1.8)))),
    'Defeat': (-19, lambda: fanfare((64, 62, 60, 59, 57), (48, 52), 0.36, 1.8)),
}

ANNOUNCEMENTS = {
    'StandardStatusMessage': (-27, lambda: chime((76,))),
    'StandardSystemMessage': (-29, lambda: run(blip, (64, 64), 0.1)),
    'ControlPointCapturedMessage': (-20, lambda: fanfare((60, 67), (64,))),
    'ControlPointAttackedMessage': (-19, lambda: room(run(brass, (69, 63, 69, 63), 0.17), 0.5, 0.3)),
    'ControlPointDefendedMessage': (-21, lambda: fanfare((65, 64), (60,), 0.2)),
    **{name: (-18, lambda kills=kills: fanfare((57, 60, 64, 69, 72, 76)[:kills + 1], (57, 64), 0.09))
       for kills, name in enumerate(('DoubleKill', 'TripleKill', 'QuadKill', 'PentaKill'), 2)},
    **{f'KillStreak{kills}': (-18, lambda root=root: fanfare((root, root, root, root + 7), (root, root + 4), 0.08))
       for kills, root in enumerate((55, 57, 60, 62, 65), 3)},
    'FirstStrike': (-18, lambda: mix(explosion(0.6) * 0.5, fanfare((57, 69), (64,), 0.18))),
    'AttackCritical': (-23, lambda: mix(metal(1250, 0.3), thump(600, 120, 0.15))),
    'AttackRicochet': (-26, lambda: mix(metal(1700, 0.08), decay(tone(glide(3600, 1300, 0.35), 0.35), 2) * 0.5)),
    'YouDestroyedEnemy': (-18, lambda: mix(fanfare((64, 69), (61,), 0.1, 0.5), (0.1, chime((93,)) * 0.5))),
    'DestroyedYou': (-19, lambda: fanfare((57, 56, 52), (45,), 0.22, 1)),
    'AllyDestroyedEnemy': (-23, lambda: chime((76, 81))),
    'DestroyedAlly': (-23, lambda: chime((64, 60), 0.16)),
    'YouDestroyedTower': (-18, lambda: fanfare((55, 60, 64, 67), (60, 64))),
    'AllyDestroyedTower': (-20, lambda: fanfare((60, 64, 67), (60,))),
    'EnemyDestroyedTower': (-19, lambda: fanfare((60, 56, 53), (48,), 0.18)),
    'EnemyTeamWiped': (-17, lambda: fanfare((60, 64, 67, 72, 67, 72), (60, 64, 67), 0.11, 1.2)),
    'AlliedTeamWiped': (-18, lambda: fanfare((60, 59, 56, 52), (45, 48), 0.26, 1.3)),
}
