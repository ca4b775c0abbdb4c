"""What the hero wears: each piece of equipment and each costume has a picture of its own, by its id."""
import importlib

def draw(kinds=('weapons', 'swords', 'garments', 'rings', 'purses', 'bells', 'costumes')):
    for kind in kinds: importlib.import_module('gear.' + kind).draw()
