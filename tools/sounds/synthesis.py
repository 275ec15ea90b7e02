"""Oscillators, noise, filters and a room. A sound is a numpy array of samples; stereo has the shape (samples, 2)."""
import numpy as np
from scipy import signal

RATE = 44100
generator = np.random.default_rng(1)


def reseed(name):
    """Each sound has its own noise, so that changing one leaves the files of the others as they are."""
    global generator
    generator = np.random.default_rng(list(name.encode()))


def hertz(note):
    """Of a MIDI note."""
    return 440 * 2 ** ((note - 69) / 12)


def times(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def glide(start, end, seconds, haste=1):
    """A frequency that moves from one to the other; with more haste most of it happens at the beginning."""
    return end * (start / end) ** ((1 - times(seconds) / seconds) ** haste)


def tone(frequency, seconds, partials=(1,)):
    """`frequency` is a number or a glide; `partials` are the strengths of the fundamental and its overtones."""
    frequency = np.broadcast_to(frequency, len(times(seconds)))
    phase = 2 * np.pi * np.cumsum(frequency) / RATE
    return sum(strength * np.sin(k * phase) * (k * frequency < RATE / 2)
               for k, strength in enumerate(partials, 1) if strength)


SAW = tuple(1 / k for k in range(1, 17))
SQUARE = tuple(1 / k if k % 2 else 0 for k in range(1, 12))
SOFT = (1, 0.45, 0.2, 0.12, 0.05)
BELL = (1, 0.1, 0.3, 0, 0, 0.08)


def band(sound, low, high):
    return signal.sosfilt(signal.butter(2, (low, high), 'bandpass', fs=RATE, output='sos'), sound, axis=0)


def noise(seconds, low=30, high=16000):
    sound = band(generator.uniform(-1, 1, len(times(seconds))), low, high)
    return sound / np.std(sound) * 0.4


def sweep(start, end, seconds):
    """Noise around a frequency that moves: air that is cut."""
    return noise(seconds, 20, min(start, end) / 2) * tone(glide(start, end, seconds), seconds) * 1.5


def crackle(seconds, per_second, low=800, high=7000):
    size = len(times(seconds))
    sparks = (generator.random(size) < per_second / RATE) * generator.uniform(-1, 1, size)
    sound = band(signal.fftconvolve(sparks, decay(noise(0.012)))[:size], low, high)
    return sound / max(np.abs(sound).max(), 1e-9)


def metal(frequency, seconds):
    """The partials of a struck plate, which are no multiples of each other."""
    return sum(decay(tone(frequency * ratio, seconds), 2 + 2 * i) / (1 + i / 2)
               for i, ratio in enumerate((1, 1.59, 2.14, 2.65, 3.42, 4.61))) / 2


def decay(sound, steepness=3):
    """Loudest when struck, silent at the end."""
    return sound * np.linspace(1, 0, len(sound)) ** steepness * np.minimum(np.arange(len(sound)) / 60, 1)


def swell(sound, attack, release):
    now = np.arange(len(sound)) / RATE
    return sound * np.minimum(now / attack, 1) * np.minimum((now[-1] - now) / release, 1)


def tremble(sound, frequency, depth=0.5):
    return sound * (1 - depth + depth * tone(frequency, len(sound) / RATE))


def drive(sound, amount):
    """Saturation gives a low sound the overtones by which a small speaker can tell it."""
    return np.tanh(sound * amount)


def mix(*layers):
    """Each layer is a sound, or a pair of its start in seconds and the sound."""
    layers = [layer if isinstance(layer, tuple) else (0, layer) for layer in layers]
    whole = np.zeros(max(round(at * RATE) + len(sound) for at, sound in layers))
    for at, sound in layers:
        whole[round(at * RATE):][:len(sound)] += sound
    return whole


def room(sound, seconds, share):
    response = decay(noise(seconds, 200, 5000), 4)
    return mix(sound, (0.02, signal.fftconvolve(sound, response / np.linalg.norm(response)) * share))


def wrap(sound, seconds):
    """A loop: what stands beyond its end sounds over its beginning."""
    size = len(times(seconds))
    padded = np.concatenate([sound, np.zeros((-len(sound) % size, *sound.shape[1:]))])
    return padded.reshape(-1, size, *sound.shape[1:]).sum(axis=0)


def looped(make_noise, seconds):
    """Noise whose end fades into its beginning at even loudness."""
    overlap = 0.25
    sound = make_noise(seconds + overlap)
    return wrap(sound * np.sqrt(swell(np.ones(len(sound)), overlap, overlap)), seconds)


def loudness(sound):
    """In dB below full scale, over the loudest fifth of a second, as a phone's speaker gives it: without the bass."""
    heard = band(sound if sound.ndim == 1 else sound.mean(axis=1), 300, 12000)
    window = RATE // 5
    return 10 * np.log10(signal.fftconvolve(heard ** 2, np.ones(window) / window).max())
