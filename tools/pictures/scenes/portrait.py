"""The hero's face for the top bar. It stays inside its circle, because nothing cuts it there."""
from shapes import *
from cast import part

def draw():
    body = 'hero/body.svg'
    ink = dict(stroke='#22201E', width=3.4)
    out = circle(60, 60, 60, 'url(#ground)') + circle(88, 40, 25, '#FBEBBE')
    out += part(body, 'hair', 49, 27, 0.7, -8)
    # Shoulders that end where the circle does.
    out += path('M18,101 C20,88 36,80 50,79 L78,79 C90,81 100,88 102,101 A59,59 0 0 1 18,101 Z', '#2E8B74', **ink)
    out += path('M20,101 C22,90 32,84 42,82 C40,94 42,108 46,117 A57,57 0 0 1 20,101 Z', '#1D6253') + line('M27,98 C29,92 34,88 39,86', '#8AD6BB', 2.5)
    out += path('M48,78 L60,94 L66,118 L72,117.500 L70,96 L80,78 Z', '#F3E9D2', stroke='#22201E', width=2.6) + line('M47,78 C54,92 62,102 69,115 M82,79 C82,90 78,98 73,104', '#22201E', 7.5) + line('M47,78 C54,92 62,102 69,115 M82,79 C82,90 78,98 73,104', '#E3B452', 3.8)
    out += ''.join(part(body, name, 63, 83, 0.85) for name in ('head', 'face', 'fringe'))
    out += '<circle cx="60" cy="60" r="58.5" fill="none" stroke="#16202A" stroke-width="3"/>\n'
    picture('pictures/ui/portrait', 120, 120, [linear('ground', (0, '#2C7468'), (1, '#7FB79C'))], out)
