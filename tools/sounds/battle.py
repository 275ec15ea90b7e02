"""Guns, hits, skills and engines."""
from synthesis import *


def thump(start, end, seconds):
    return drive(decay(tone(glide(start, end, seconds, 8), seconds)), 3)


def gun(weight):
    """From 0.4 for a creep to 1.5 for a siege gun."""
    seconds = 0.45 * weight
    blast = mix(decay(noise(0.04, 1500, 12000)), decay(noise(seconds, 250 / weight, 2600 / weight), 5) * 1.6,
                thump(420 / weight, 62 / weight, seconds) * 0.6)
    return room(drive(blast, 1.6), seconds, 0.3)


def explosion(seconds):
    return room(drive(mix(decay(noise(0.07, 900, 9000)), decay(noise(seconds, 120, 1700), 4) * 1.8,
                          thump(240, 36, seconds * 0.7) * 0.6, (0.06, decay(crackle(seconds, 70), 2) * 0.5)), 1.5),
                seconds / 2, 0.3)


def zap(start, end, seconds):
    return decay(tone(glide(start, end, seconds, 2), seconds, SAW), 2)


def bubbles(count, seconds):
    return mix(*((seconds * i / count, decay(tone(glide(f, f * 2.2, 0.06), 0.06), 1) * (1 - i / count))
                 for i, f in enumerate(380 + 97 * (i * 7 % 9) for i in range(count))))


def shimmer(notes, step, seconds=0.5):
    return room(mix(*((i * step, decay(tone(hertz(note), seconds, BELL))) for i, note in enumerate(notes))), 0.6, 0.5)


def engine():
    """Strokes of a diesel and the clatter of tracks."""
    strokes = ((i / 26, decay(mix(noise(0.06, 480, 1700), tone(104, 0.06, SAW) * 0.35), 2)) for i in range(26))
    links = ((i / 11, metal(720 + 90 * (i * 3 % 4), 0.07) * 0.5) for i in range(11))
    return wrap(mix(*strokes, *links, tone(52, 1, SAW) * 0.07), 1)


# Each with its loudness: what warns or kills stands above the shots, the shots above hits and engines.
SOUNDS = {
    'Shot': (-22, lambda: gun(0.9)),
    'ShotHeavy': (-20, lambda: gun(1.5)),
    'ShotSmall': (-29, lambda: gun(0.4)),
    'ShotRifle': (-21, lambda: room(mix(gun(0.6), zap(5200, 700, 0.14) * 0.5), 0.8, 0.5)),
    'ShotEnergy': (-24, lambda: room(mix(zap(1900, 240, 0.22), zap(1950, 300, 0.2) * 0.5), 0.3, 0.25)),
    'ShotAcid': (-24, lambda: mix(thump(520, 140, 0.14), decay(sweep(3000, 900, 0.25), 2), (0.03, bubbles(4, 0.2) * 0.5))),
    'ShotFlame': (-24, lambda: mix(swell(sweep(350, 1100, 0.35), 0.03, 0.28), decay(crackle(0.4, 60), 1) * 0.4)),
    'ShotTower': (-19, lambda: room(mix(gun(1.2) * 0.7, zap(900, 90, 0.5)), 0.5, 0.3)),
    'Hit': (-27, lambda: mix(metal(610, 0.16) * 0.6, decay(noise(0.1, 700, 6000)))),
    'HitEnergy': (-28, lambda: mix(tremble(zap(1300, 500, 0.16), 70), decay(crackle(0.18, 250), 1) * 0.7)),
    'ExplosionSmall': (-23, lambda: explosion(0.55)),
    'Explosion': (-18, lambda: explosion(1.2)),
    'TankDeath': (-16, lambda: mix(explosion(1.5), (0.14, explosion(0.7) * 0.6), (0.55, metal(340, 0.6) * 0.35),
                                   (0.85, metal(520, 0.4) * 0.2))),
    'Collapse': (-15, lambda: mix(explosion(1.8), (0.35, explosion(1.2) * 0.7), (0.8, explosion(1.3) * 0.6),
                                  (0.3, decay(crackle(2.4, 120, 250, 2000), 1) * 0.6))),
    'Launch': (-21, lambda: mix(thump(330, 90, 0.2), swell(sweep(500, 2400, 0.7), 0.04, 0.6))),
    'Warning': (-18, lambda: mix(*((at, swell(tone(glide(700, 980, 0.14), 0.14, SQUARE), 0.01, 0.04)) for at in (0, 0.19)))),
    'Dash': (-21, lambda: swell(mix(sweep(400, 1800, 0.55), tone(glide(80, 190, 0.55), 0.55, SAW) * 0.4), 0.1, 0.35)),
    'Hook': (-21, lambda: mix(*((i * 0.035, metal(1100 + 130 * (i % 3), 0.08) * 0.5) for i in range(10)),
                              (0.36, metal(380, 0.4) * 1.4))),
    'Quake': (-17, lambda: mix(explosion(0.7), decay(tremble(noise(1.5, 70, 700), 13), 1.5) * 1.5,
                               decay(crackle(1.4, 60, 300, 2200), 1) * 0.6)),
    'Stun': (-22, lambda: mix(metal(440, 0.5), decay(tone(1250 + 160 * tone(9, 0.7), 0.7), 1.5) * 0.4)),
    'Shield': (-22, lambda: room(swell(sum(tone(glide(f / 2, f, 0.5, 6), 0.5, SOFT) for f in (330, 497, 664)), 0.05, 0.35),
                                 0.5, 0.4)),
    'Heal': (-24, lambda: shimmer((72, 76, 79, 84), 0.07)),
    'Cloak': (-24, lambda: room(swell(tremble(mix(sweep(4200, 500, 0.7), tone(glide(1100, 280, 0.7), 0.7) * 0.4), 17),
                                      0.08, 0.5), 0.5, 0.5)),
    'Teleport': (-21, lambda: room(mix(zap(2800, 260, 0.25)[::-1], (0.25, thump(900, 180, 0.15))), 0.5, 0.5)),
    'TimeWarp': (-21, lambda: room(mix(swell(tremble(tone(glide(880, 180, 1), 1, SOFT), glide(24, 4, 1)), 0.03, 0.5),
                                       *((at, metal(1500, 0.05)) for at in (0, 0.1, 0.25, 0.47, 0.8))), 0.6, 0.5)),
    'Hack': (-24, lambda: mix(*((i * 0.04, decay(tone(hertz(70 + i * 11 % 19), 0.04, SQUARE), 0.5)) for i in range(10)))),
    'Splash': (-23, lambda: mix(decay(noise(0.2, 400, 3000)), bubbles(10, 0.6) * 0.6, decay(noise(0.9, 4000, 9000), 2) * 0.4)),
    'Ignite': (-20, lambda: mix(swell(sweep(260, 800, 1), 0.12, 0.8) * 1.4, swell(crackle(1.2, 90), 0.2, 0.8) * 0.6)),
    'Charge': (-22, lambda: swell(tremble(tone(glide(190, 1500, 1.2), 1.2, SOFT), glide(7, 40, 1.2)), 0.9, 0.05)),
    'Recall': (-26, lambda: room(swell(tremble(sum(tone(glide(f, 2 * f, 2.2), 2.2, BELL) for f in (262, 393)),
                                               glide(4, 16, 2.2), 0.3), 0.5, 0.6), 0.5, 0.5)),
    'Respawn': (-22, lambda: mix(swell(sweep(300, 2000, 0.4), 0.3, 0.1), (0.3, shimmer((57, 64, 69), 0.05, 0.7)))),
    'PowerUp': (-20, lambda: shimmer((69, 73, 76, 81, 88), 0.05)),
    'Hatch': (-25, lambda: mix(metal(300, 0.2), swell(tone(glide(170, 240, 0.6), 0.6, SAW), 0.1, 0.1) * 0.25,
                               (0.6, metal(240, 0.35)))),
    'Sizzle': (-29, lambda: mix(swell(noise(0.6, 3000, 9000), 0.05, 0.45) * 0.5, decay(crackle(0.6, 160, 1500, 8000), 1))),
    'Singe': (-26, lambda: mix(swell(sweep(900, 350, 0.45), 0.05, 0.35), decay(crackle(0.5, 110), 1) * 0.7)),
    'Capture': (-19, lambda: mix(swell(sweep(300, 2400, 0.3), 0.25, 0.05) * 0.6, (0.25, shimmer((57, 64, 69, 76), 0.09, 0.9)))),
    'Buy': (-23, lambda: mix(metal(900, 0.08), (0.07, shimmer((88, 93), 0.07, 0.35) * 0.6))),
}

# One second each, and only whole numbers of hertz, so that they end where they began.
LOOPS = {
    'Engine': (-29, engine),
    'Hover': (-31, lambda: tremble(tone(146, 1, SOFT) * 0.5 + tone(513, 1) * 0.4 + tone(733, 1) * 0.3, 6, 0.2) * 0.4
              + looped(lambda seconds: noise(seconds, 550, 1900), 1) * 0.5),
    'Beam': (-28, lambda: tremble(tone(220, 1, SAW) + tone(223, 1, SAW) + tone(882, 1) * 0.5, 14, 0.25)),
    'Burning': (-31, lambda: looped(lambda seconds: noise(seconds, 150, 900) * 0.5 + crackle(seconds, 45), 1)),
}
