/*
 * Parses a form body: ReadForm cuts the text at each ampersand and at the first equals sign of a
 * field, then lets Decode undo the escapes.
 */
#include "server/Form.h"
#include <charconv>

using namespace GameServer;

static std::string Decode(std::string_view text)
{
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); i++) {
        unsigned char byte = 0;
        const char* const code = text.data() + i + 1;
        // Both characters must be hex digits, so "%2B" becomes "+" while "%zz" or a "%" near the
        // end stays as it stands.
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(code, code + 2, byte, 16).ptr == code + 2) {
            decoded += static_cast<char>(byte);
            i += 2;
        } else
            decoded += text[i] == '+' ? ' ' : text[i];
    }
    return decoded;
}

Json GameServer::ReadForm(std::string_view text)
{
    Json::Object fields;
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(field.size() + 1, text.size()));
        const std::size_t equals = std::min(field.find('='), field.size());
        fields.emplace_back(Decode(field.substr(0, equals)), Decode(field.substr(std::min(equals + 1, field.size()))));
    }
    return fields;
}
