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

def draw():
    r = random.Random(61)
    out = rect(0, 0, 1080, 1920, 'url(#sky)')
    out += ''.join(circle(r.uniform(0, 1080), r.uniform(0, 760), r.uniform(1.2, 3.4), '#FFF6DC', round(r.uniform(0.3, 0.9), 2)) for i in range(70))
    out += circle(650, 930, 640, 'url(#halo)') + circle(650, 930, 330, 'url(#moon)')
    out += path('M506,760 C526,734 576,734 594,760 C580,786 524,788 506,760 Z M760,1010 C776,986 824,986 838,1010 C824,1036 776,1036 760,1010 Z M700,690 C710,676 740,676 748,690 C738,706 712,706 700,690 Z', '#F1DDA4', 0.6)
    out += cloud(300, 1010, 2.0, '#E9DFC0', 0.5) + cloud(930, 830, 1.5, '#E9DFC0', 0.42) + cloud(1000, 520, 1.2, '#4F7F80', 0.5) + cloud(150, 620, 1.4, '#3D6E70', 0.5)

    for i, (x, w, h) in enumerate([(150, 330, 600), (1010, 380, 680)]): out += peak(x, w, h, 1500, 'url(#far)', 'url(#far_shade)', 140+i)
    out += peak(880, 440, 460, 1500, 'url(#middle)', 'url(#middle_shade)', 145)
    out += bell_house(868, 1052, 0.62, '#5A8482', '#35595F', '#487377', '#FFD98A')
    for i, (x, w, h) in enumerate([(330, 420, 360), (620, 360, 240), (1080, 380, 310)]): out += peak(x, w, h, 1500, 'url(#middle)', 'url(#middle_shade)', 150+i)
    out += rect(0, 1130, 1080, 375, 'url(#mist)')
    out += below([(x, 1492 + 9*math.sin(x/70) + 6*math.sin(x/29)) for x in range(-20, 1121, 60)], 1920, 'url(#wood)')
    out += rect(0, 1560, 1080, 360, 'url(#water)')
    for i in range(22): out += streak(r.uniform(480, 1080), r.uniform(1580, 1900), r.uniform(40, 120), '#F6E3AC', round(r.uniform(0.2, 0.45), 2), 0.05)

    # The cliff, its pine, and who stands on it.
    edge = 'C90,1440 180,1446 270,1424 C350,1404 420,1400 500,1396 C590,1392 660,1402 740,1424'
    out += path(f'M-10,1470 {edge} C716,1446 690,1448 668,1478 C640,1506 650,1540 602,1570 C566,1606 590,1650 530,1704 C492,1764 506,1840 492,1930 L-10,1930 Z', 'url(#cliff)')
    out += path('M740,1424 C716,1446 690,1448 668,1478 C640,1506 650,1540 602,1570 C566,1606 590,1650 530,1704 C492,1764 506,1840 492,1930 L400,1930 C420,1800 440,1720 490,1650 C520,1570 560,1500 640,1440 Z', '#2C565A', 0.55)
    out += path(f'M-10,1470 {edge} C660,1424 560,1420 480,1424 C380,1430 240,1452 -10,1500 Z', '#3F7A6C') + line('M300,1416 C380,1400 440,1398 500,1396 C590,1392 660,1402 738,1423', '#A9D0A8', 4)
    out += pine(130, 1456, 1.9, '#2C5F5C', '#1E4549', '#6FA594', '#3A3F46')
    for x, y, s in [(30, 1474, 1.0), (96, 1468, 0.9), (176, 1458, 1.1), (230, 1440, 0.8), (330, 1418, 0.9), (640, 1406, 0.7), (690, 1416, 0.6), (380, 1412, 0.6)]: out += tuft(x, y, s, '#35695E', '#7FB196')
    out += path('M400,1404 C440,1394 560,1392 610,1402 C570,1414 440,1416 400,1404 Z', '#12282E', 0.45)
    picture('pictures/title/backdrop', 1080, 1920,
        [linear('sky', (0, '#0F2030'), (0.3, '#1D4650'), (0.56, '#5F9186'), (0.76, '#D9C694')),
         radial('halo', (0, '#FFF0C4', 0.6), (0.5, '#FFF0C4', 0.24), (1, '#FFF0C4', 0)), radial('moon', (0, '#FFFBEA'), (0.8, '#FCEDC2'), (1, '#F4DC9C')),
         linear('far', (0, '#4D7F80'), (1, '#A9BFA2')), linear('far_shade', (0, '#3D6C70'), (1, '#9DB59B')),
         linear('middle', (0, '#2F5F64'), (1, '#8FB09A')), linear('middle_shade', (0, '#244E55'), (1, '#82A590')),
         linear('mist', (0, '#E4DCB4', 0), (0.75, '#E4DCB4', 0.75), (1, '#E4DCB4', 0.6)), linear('wood', (0, '#275157'), (1, '#1B3B43')),
         linear('water', (0, '#3F6F6E', 0), (0.12, '#4C7F7A'), (1, '#234B50')), linear('cliff', (0, '#24484C'), (0.4, '#18323A'), (1, '#0E1E27'))], out)
    picture('pictures/title/lantern', 200, 220, [radial('lantern', (0, '#FFB45A', 0.6), (1, '#FFB45A', 0))], lantern(100, 110, 1, 'url(#lantern)'))
