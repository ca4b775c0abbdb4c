#include "data/TextTables.h"

void MetaLocalizingInfo::Finish()
{
    for (std::string* text : { &ko, &en, &ja, &zht, &zhs, &vi, &th, &id })
        for (std::size_t at = 0; (at = text->find("\\n", at)) != text->npos;)
            text->replace(at, 2, "\n");
}
