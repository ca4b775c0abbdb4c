// A layer without files yet still makes a library.
