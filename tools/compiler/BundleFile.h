#pragma once

#include "tools/compiler/Job.h"

#include <set>

namespace Tavrel::ContentCompiler
{
// A bundle that the compiler generates, because it knows everything that this part of the game shows and plays.
class BundleFile
{
public:
    struct Figure // file names without extensions
    {
        std::string atlas;
        std::string skeleton;
        std::string skin;
        auto operator<=>(const Figure&) const = default;
    };

    // Textures by file name, with the same settings as their users
    void AddPage(const std::string& file) { textures.insert({file}); } // for a page of an atlas that screens use
    void AddPicture(const std::string& file) { textures.insert({.file = file, .isRepeated = false}); }
    void AddScenery(const std::string& file) { textures.insert({.file = file, .mayDownScale = false}); }
    void AddFigure(const Figure& figure) { figures.insert(figure); }
    void AddSound(const std::string& name) { sounds.insert(name); }
    void AddModel(const std::string& file, std::vector<std::string> animations)
    {
        models[file] = std::move(animations);
    }

    const std::set<std::string>& GetSounds() const { return sounds; }
    void Write(Job& job, const std::string& name, bool isLoadedOnStartup = false) const; // "bundles/NAME.xml"

private:
    struct Texture
    {
        std::string file;
        bool isRepeated = true;
        bool mayDownScale = true;
        auto operator<=>(const Texture&) const = default;
    };

    std::set<Texture> textures;
    std::set<Figure> figures;
    std::set<std::string> sounds;
    std::map<std::string, std::vector<std::string>> models; // with their animations
};
}
