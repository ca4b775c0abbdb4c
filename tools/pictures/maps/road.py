"""Road by day: pines, shrines, a fence, karst hills."""
import random
from shapes import *

def pavilion(x, y, s):
    return place(x, y, s,
        path('M-52,0 L-52,-56 L-44,-56 L-44,0 Z M44,0 L44,-56 L52,-56 L52,0 Z M-16,0 L-16,-56 L-10,-56 L-10,0 Z M14,0 L14,-56 L20,-56 L20,0 Z', '#8F5444') +
        path('M-60,0 L60,0 L66,12 L-66,12 Z', '#A9A48C') +
        path('M-92,-50 C-60,-58 -40,-74 -26,-92 L26,-92 C40,-74 60,-58 92,-50 C70,-46 -70,-46 -92,-50 Z', '#557A74') +
        path('M0,-92 L26,-92 C40,-74 60,-58 92,-50 C70,-47 30,-46 8,-46 C14,-62 10,-78 0,-92 Z', '#43635F') +
        path('M-46,-92 C-24,-98 -12,-112 -4,-130 L4,-130 C12,-112 24,-98 46,-92 C30,-89 -30,-89 -46,-92 Z', '#557A74') +
        circle(0, -134, 6, '#D9B56A'))

def fence(x, y, posts):
    out = ''.join(path(f'M{x+i*52},{y} L{x+i*52+2},{y-52} L{x+i*52+12},{y-52} L{x+i*52+12},{y} Z', '#9A7B5A') for i in range(posts))
    end = x + posts * 52 - 24
    return out + path(f'M{x-14},{y-40} L{end},{y-44} L{end},{y-34} L{x-14},{y-30} Z M{x-14},{y-20} L{end},{y-22} L{end},{y-13} L{x-14},{y-11} Z', '#B08F68')

def draw():
    picture('maps/road/sky', 1080, 960,
        [linear('sky', (0, '#9CC4C6'), (0.5, '#CFE0D2'), (0.85, '#F3E9D2'), (1, '#F3E9D2')),
         radial('sun', (0, '#FFFBEA'), (0.28, '#FFF6DA', 0.95), (0.34, '#FFF0C8', 0.45), (1, '#FFF0C8', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(800, 300, 240, 'url(#sun)'), soft=True)

    width = 1620
    clouds = [(250, 200, 1.5, 0.75), (860, 370, 1.15, 0.7), (620, 90, 0.9, 0.55), (120, 420, 1.0, 0.6), (1290, 180, 1.25, 0.65), (1420, 400, 0.8, 0.55)]
    picture('maps/road/clouds', width, 450, [],
        ''.join(wrapped(width, x, 160*s, lambda at: cloud(at, y, s, '#FBF5E6', opacity)) for x, y, s, opacity in clouds))

    peaks = ''
    for i, (x, w, h) in enumerate([(120,300,330), (430,240,250), (640,330,420), (930,250,280), (1160,310,370), (1430,280,300), (300,220,190), (800,220,200), (1310,200,200)]):
        peaks += wrapped(width, x, w/2, lambda at: peak(at, w, h, 520, 'url(#far)', 'url(#far_shade)', i))
    picture('maps/road/peaks', width, 520,
        [linear('far', (0, '#93B5B4'), (1, '#DCE3D0')), linear('far_shade', (0, '#7FA3A6'), (1, '#D6DECB')),
         linear('mist', (0, '#F3E9D2', 0), (0.75, '#F3E9D2', 0.95), (1, '#F3E9D2'))],
        peaks + rect(0, 330, width, 190, 'url(#mist)'))

    width = 2160
    hills = ''
    for i, (x, w, h) in enumerate([(200,620,210), (700,520,150), (1150,700,230), (1720,640,180), (2060,420,140)]):
        hills += wrapped(width, x, w/2, lambda at: peak(at, w, h, 360, 'url(#hill)', 'url(#hill_shade)', 20+i))
    hills += pavilion(1130, 146, 0.9)
    for x, y, s, flip in [(960,196,0.42,0), (1290,190,0.46,1), (230,170,0.4,0), (330,196,0.34,1), (1700,196,0.42,0), (1790,214,0.34,1)]:
        hills += pine(x, y, s, '#6F9483', '#587C70', '#9DBDA5', '#7A6A58', flip)
    picture('maps/road/hills', width, 360,
        [linear('hill', (0, '#86A890'), (1, '#C5D0B0')), linear('hill_shade', (0, '#73967F'), (1, '#BFCBA9')),
         linear('mist', (0, '#EFE6CC', 0), (0.8, '#EFE6CC', 0.85), (1, '#EFE6CC', 0.95))],
        hills + rect(0, 200, width, 160, 'url(#mist)'))

    r = random.Random(8)
    trees = below(rolling(width, 330, (14, 3), (9, 7, 1)), 420, '#8FA676')
    for x, s, flip in [(130, 1.0, 0), (420, 0.72, 1), (980, 0.9, 1), (1240, 1.12, 0), (1900, 0.82, 0)]:
        trees += wrapped(width, x, 120*s, lambda at: pine(at, 344, s, '#5B8069', '#456555', '#8FB08C', '#6B5545', flip))
    for x in (720, 1560): trees += stone_lamp(x, 352, 1, '#A8A693', '#84836F', '#7E8E80', '#667568', '#F2C766')
    trees += fence(1620, 352, 5)
    for i in range(26): trees += tuft(r.uniform(40, width-40), r.uniform(350, 372), r.uniform(0.5, 0.9), '#7F9A66', '#A4B983')
    picture('maps/road/trees', width, 420, [], trees)

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#ground)')
    ground += below(rolling(width, 46, (8, 4), (5, 9)), 1120, 'url(#road)') + below(rolling(width, 640, (14, 3, 2), (8, 8)), 1120, 'url(#grass)')
    for i in range(30):
        ground += streak(r.uniform(150, width-150), r.uniform(90, 560), r.uniform(60, 140), r.choice(['#D3BC90', '#E3D1A9', '#CDB588']), 0.5, 0.045)
    for i in range(30): ground += tuft(r.uniform(50, width-50), r.uniform(46, 64), r.uniform(0.5, 0.8), '#8FA570', '#B2C28C')
    for i in range(34):
        y = r.uniform(650, 1080); ground += tuft(r.uniform(50, width-50), y, 0.8 + y/1300, '#58764A', '#94AC74')
    for i in range(70):
        y = r.uniform(670, 1090); ground += circle(r.uniform(20, width-20), y, 3 + y/260, r.choice(['#F3E9D2', '#E3B452', '#E9A58E']))
    picture('maps/road/ground', width, 1120,
        [linear('ground', (0, '#9DB07E'), (1, '#7E9766')), linear('road', (0, '#DCC79C'), (1, '#DCC79C')), linear('grass', (0, '#8DA36E'), (1, '#5E7A52'))], ground)
    width = 2160

    grass = ('#BDB283', '#A9B57C', '#B7C48B', '#6F8F58', '#AEC486')
    strip('maps/road/patches', 700, 300, [lawn(680, 280, 1, *grass), lawn(560, 220, 4, *grass), lawn(660, 240, 9, *grass), patch(680, 220, 7, '#E6D5AE', '#ECDDBB'), patch(620, 200, 12, '#D2BC91')])
    flowers = lambda colour: tuft(-14, 20, 0.7, '#7F9A60', '#AEC486') + tuft(20, 26, 0.6, '#7F9A60', '#AEC486') + ''.join(
        circle(x, y, 5.5, colour) + circle(x, y, 2, '#F2C766') for x, y in ((-30, -6), (-8, -16), (12, -2), (34, -10), (28, 12), (-22, 12)))
    stump = (path('M-34,22 C-30,8 -30,-4 -28,-16 L28,-16 C30,-4 30,8 36,22 C14,30 -14,30 -34,22 Z', '#8A6848') + path('M8,-12 L28,-16 C30,-4 30,8 36,22 C26,27 16,28 8,28 Z', '#6B4F38') +
             '<ellipse cx="0" cy="-16" rx="28" ry="10" fill="#D9B98C"/>\n<ellipse cx="0" cy="-16" rx="16" ry="5.5" fill="none" stroke="#B08F68" stroke-width="3"/>\n')
    rock, blade = ('#B9AE96', '#94897A', '#E6DDC6'), ('#7F9A60', '#AEC486')
    strip('maps/road/props', 140, 100, [tuft(0, 24, 1.1, *blade), tuft(-20, 20, 0.9, *blade) + tuft(22, 28, 0.75, *blade), tuft(-10, 24, 0.8, *blade), pebbles(1, *rock), pebbles(3, *rock), pebbles(5, *rock),
        stone(0, 16, 1.4, *rock) + tuft(-38, 26, 0.7, *blade), flowers('#FBF1DC'), flowers('#E99A84'), flowers('#F2C766'), tuft(0, 20, 0.7, *blade), stump])

    front = ''.join(tuft(120 + i*240 + r.uniform(-50, 50), 196 + r.uniform(-10, 6), r.uniform(2.0, 3.2), '#4F6E4C', '#6C8C5C') for i in range(9))
    front += ''.join(stone(x, y, s, '#8D8A78', '#6E6B60', '#B7B39C') for x, y, s in [(900, 190, 2.0), (1800, 196, 1.5)])
    picture('maps/road/front', width, 220, [], front)

    write_map('road', '#FFFFFF', '#4A3A22', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='clouds', y=50, speed=0.03, drift=5),
        dict(picture='peaks', y=330, speed=0.08),
        dict(picture='hills', y=520, speed=0.2),
        dict(picture='trees', y=486, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[680, 360], share=0.85, size=[0.75, 1.2]),
        dict(picture='props', pieces=12, cell=[230, 190], share=0.5, size=[0.7, 1]),
        dict(picture='front', y=1390, speed=1.2, front=True)])
