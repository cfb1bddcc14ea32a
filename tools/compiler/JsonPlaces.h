#pragma once

#include <jansson.h>

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Tavrel::ContentCompiler
{
// On which lines the parts of a JSON file are. The JSON library doesn't remember them.
class JsonPlaces
{
public:
    JsonPlaces(std::string_view text, const json_t* file); // the file must have been read from this text

    int FindLine(const json_t* object, std::string_view key) const; // the object's own without the key; 0: unknown

    struct Text
    {
        const json_t* object; // that has the text, or a list with it, under the key
        std::string key;
        std::string value; // with its escapes
        int line;
    };
    const std::vector<Text>& GetTexts() const { return texts; }

private:
    void ReadValue(const json_t* value, const json_t* object, const std::string& key);
    void ReadObject(const json_t* object);
    void ReadList(const json_t* list, const json_t* object, const std::string& key);
    std::string ReadString();
    void SkipBlanks();
    bool Accept(char wanted); // after blanks

    std::string_view rest;
    int line = 1;
    std::unordered_map<const json_t*, std::map<std::string, int, std::less<>>> lines; // the object's own has no key
    std::vector<Text> texts;
};
}
