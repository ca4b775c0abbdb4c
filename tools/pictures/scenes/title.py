"""The title: a cliff before the mountain from which the bell was heard. The game puts the hero on it, and the lanterns into the air."""
import random
from shapes import *

def bell_house(x, y, s, wall, shade, roof, light):
    """An open pavilion; the bell hangs in its light."""
    return place(x, y, s,
        path('M-96,0 L96,0 L110,18 L-110,18 Z', wall) + path('M-74,0 L-74,-92 L-62,-92 L-62,0 Z M62,0 L62,-92 L74,-92 L74,0 Z', shade) + path('M-62,-92 L62,-92 L62,0 L-62,0 Z', light) +
        bell(0, -88, 0.36) +
        path('M-140,-84 C-96,-94 -70,-116 -52,-146 L52,-146 C70,-116 96,-94 140,-84 C100,-78 -100,-78 -140,-84 Z', roof) +
        path('M6,-146 L52,-146 C70,-116 96,-94 140,-84 C110,-79 60,-78 26,-78 C34,-104 26,-128 6,-146 Z', shade) +
        path('M-64,-152 C-30,-146 30,-146 64,-152 L56,-138 L-56,-138 Z', wall) + circle(0, -158, 8, '#E6BE74'))

REACH = 1200 # how far the scenery goes on at both sides: wide windows show it

def draw():
    r, beside = random.Random(61), random.Random(62)
    left, right = -REACH, 1080 + REACH
    pieces = [] # from back to front, and where each begins and ends
    def add(svg, start=left, end=right): pieces.append((start, end, svg))
    def add_star(r, x): add(circle(x, r.uniform(0, 760), r.uniform(1.2, 3.4), '#FFF6DC', round(r.uniform(0.3, 0.9), 2)), x, x)
    def add_clouds(*clouds):
        for x, y, s, tone, opacity in clouds: add(cloud(x, y, s, tone, opacity), x - 150*s, x + 150*s)
    def add_peaks(tone, *peaks):
        for x, w, h, seed in peaks: add(peak(x, w, h, 1500, f'url(#{tone})', f'url(#{tone}_shade)', seed), x - w/2, x + w/2)

    add(rect(left, 0, right - left, 1920, 'url(#sky)'))
    for i in range(70): add_star(r, r.uniform(0, 1080))
    for i in range(70): add_star(beside, beside.uniform(left, 0)), add_star(beside, beside.uniform(1080, right))
    add(circle(650, 930, 640, 'url(#halo)'), 10, 1290)
    add(circle(650, 930, 330, 'url(#moon)') +
        path('M506,760 C526,734 576,734 594,760 C580,786 524,788 506,760 Z M760,1010 C776,986 824,986 838,1010 C824,1036 776,1036 760,1010 Z M700,690 C710,676 740,676 748,690 C738,706 712,706 700,690 Z', '#F1DDA4', 0.6), 320, 980)
    add_clouds((300, 1010, 2.0, '#E9DFC0', 0.5), (930, 830, 1.5, '#E9DFC0', 0.42), (1000, 520, 1.2, '#4F7F80', 0.5), (150, 620, 1.4, '#3D6E70', 0.5),
               (-420, 480, 1.6, '#3D6E70', 0.5), (-860, 720, 2.0, '#4F7F80', 0.4), (1560, 690, 1.9, '#4F7F80', 0.45), (2020, 470, 1.5, '#3D6E70', 0.5))

    add_peaks('far', (150, 330, 600, 140), (1010, 380, 680, 141), (-230, 360, 520, 160), (-700, 420, 700, 161), (-1080, 360, 560, 162), (1420, 360, 520, 163), (1800, 430, 640, 164), (2190, 380, 500, 165))
    add_peaks('middle', (880, 440, 460, 145))
    add(bell_house(868, 1052, 0.62, '#5A8482', '#35595F', '#487377', '#FFD98A'), 781, 955)
    add_peaks('middle', (330, 420, 360, 150), (620, 360, 240, 151), (1080, 380, 310, 152), (-60, 380, 280, 166), (-470, 460, 420, 167), (-930, 420, 330, 168),
              (1330, 340, 210, 169), (1640, 440, 360, 170), (2010, 420, 270, 171))
    add(rect(left, 1130, right - left, 375, 'url(#mist)'))
    add(below([(x, 1492 + 9*math.sin(x/70) + 6*math.sin(x/29)) for x in range(left - 20, right + 61, 60)], 1920, 'url(#wood)'))
    add(rect(left, 1560, right - left, 360, 'url(#water)'))
    def add_streak(r, start):
        x, y, w, opacity = r.uniform(start, start + 600), r.uniform(1580, 1900), r.uniform(40, 120), round(r.uniform(0.2, 0.45), 2)
        add(streak(x, y, w, '#F6E3AC', opacity, 0.05), x - w, x + w)
    for i in range(22): add_streak(r, 480)
    for i in range(40): add_streak(beside, 1080 + 600*(i%2))

    # The cliff, its pine, and who stands on it.
    hill = f'M{left - 10},1440 C-1060,1452 -900,1396 -720,1396 C-540,1396 -440,1462 -300,1486 C-200,1502 -110,1500 -10,1470'
    edge = 'C90,1440 180,1446 270,1424 C350,1404 420,1400 500,1396 C590,1392 660,1402 740,1424'
    add(path(f'{hill} {edge} C716,1446 690,1448 668,1478 C640,1506 650,1540 602,1570 C566,1606 590,1650 530,1704 C492,1764 506,1840 492,1930 L{left - 10},1930 Z', 'url(#cliff)'), left, 740)
    add(path('M740,1424 C716,1446 690,1448 668,1478 C640,1506 650,1540 602,1570 C566,1606 590,1650 530,1704 C492,1764 506,1840 492,1930 L400,1930 C420,1800 440,1720 490,1650 C520,1570 560,1500 640,1440 Z', '#2C565A', 0.55), 400, 740)
    add(path(f'{hill} {edge} C660,1424 560,1420 480,1424 C380,1430 240,1452 -10,1500 C-110,1528 -220,1532 -310,1514 C-450,1484 -560,1424 -720,1424 C-900,1424 -1060,1480 {left - 10},1466 Z', '#3F7A6C'), left, 740)
    add(line('M300,1416 C380,1400 440,1398 500,1396 C590,1392 660,1402 738,1423', '#A9D0A8', 4), 300, 740)
    for x, y, s, flip in [(130, 1456, 1.9, False), (-560, 1424, 2.1, True), (-900, 1420, 1.7, False)]:
        add(pine(x, y, s, '#2C5F5C', '#1E4549', '#6FA594', '#3A3F46', flip), x - 130*s, x + 130*s)
    for x, y, s in [(30, 1474, 1.0), (96, 1468, 0.9), (176, 1458, 1.1), (230, 1440, 0.8), (330, 1418, 0.9), (640, 1406, 0.7), (690, 1416, 0.6), (380, 1412, 0.6),
                    (-120, 1496, 1.0), (-250, 1496, 0.8), (-480, 1444, 1.0), (-640, 1408, 0.9), (-780, 1404, 0.8), (-1010, 1436, 1.0), (-1120, 1444, 0.8)]:
        add(tuft(x, y, s, '#35695E', '#7FB196'), x - 32*s, x + 32*s)
    add(path('M400,1404 C440,1394 560,1392 610,1402 C570,1414 440,1416 400,1404 Z', '#12282E', 0.45), 400, 610)

    gradients = [linear('sky', (0, '#0F2030'), (0.3, '#1D4650'), (0.56, '#5F9186'), (0.76, '#D9C694')),
        radial('halo', (0, '#FFF0C4', 0.6), (0.5, '#FFF0C4', 0.24), (1, '#FFF0C4', 0)), radial('moon', (0, '#FFFBEA'), (0.8, '#FCEDC2'), (1, '#F4DC9C')),
        linear('far', (0, '#4D7F80'), (1, '#A9BFA2')), linear('far_shade', (0, '#3D6C70'), (1, '#9DB59B')),
        linear('middle', (0, '#2F5F64'), (1, '#8FB09A')), linear('middle_shade', (0, '#244E55'), (1, '#82A590')),
        linear('mist', (0, '#E4DCB4', 0), (0.75, '#E4DCB4', 0.75), (1, '#E4DCB4', 0.6)), linear('wood', (0, '#275157'), (1, '#1B3B43')),
        linear('water', (0, '#3F6F6E', 0), (0.12, '#4C7F7A'), (1, '#234B50')), linear('cliff', (0, '#24484C'), (0.4, '#18323A'), (1, '#0E1E27'))]
    for name, start, width in [('backdrop', 0, 1080), ('backdrop-left', left, REACH), ('backdrop-right', 1080, REACH)]:
        body = ''.join(svg for first, last, svg in pieces if first < start + width and last > start)
        picture(f'pictures/title/{name}', width, 1920, gradients, place(-start, 0, 1, body) if start else body)
    picture('pictures/title/lantern', 200, 220, [radial('lantern', (0, '#FFB45A', 0.6), (1, '#FFB45A', 0))], lantern(100, 110, 1, 'url(#lantern)'))
