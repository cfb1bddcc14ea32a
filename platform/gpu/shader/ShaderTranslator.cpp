/*
 * Translates shaders from the Metal language to GLSL ES 3.00, with a complete text for each vertex
 * or fragment function. The source is preprocessed and parsed once, then an EntryWriter per entry
 * function first reads its parameters and afterwards writes declarations, structs, constants,
 * helpers, the function itself and a main that calls it. The parameters come first because the
 * bodies are rewritten with them: uniforms become reads from an array of vec4, and textures become
 * numbered samplers. Line numbers of the source are kept, so that messages of the GLSL compiler
 * fit it.
 */
#include "platform/gpu/shader/ShaderTranslator.h"

#include "platform/gpu/Commands.h"
#include "platform/gpu/shader/ShaderTypes.h"

#include <algorithm>
#include <set>

namespace Gpu
{

namespace
{

// #version has to be the very first line of the text. The macros stand in for functions that GLSL
// lacks. fmod can't be replaced by mod, which rounds down: fmod(-5.5, 2) is -5.5 + 4 = -1.5,
// whereas mod gives 0.5.
constexpr std::string_view Opening = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
#define saturate(x) clamp(x, 0.0, 1.0)
#define fmod(x, y) ((x) - (y) * trunc((x) / (y)))
#define discard_fragment() discard
)";

// Drivers choose levels for smooth pictures. A little larger ones look sharper and are still smooth.
constexpr std::string_view FragmentSampling = "#define sample_picture(map, place) texture(map, place, -0.5)\n";

// The alignment must not be 0 but needn't be a power of two. RoundUp(20, 16) is 35 / 16 * 16 = 32.
size_t RoundUp(size_t value, size_t alignment) { return (value + alignment - 1) / alignment * alignment; }

// Writes text that keeps the line numbers of the source.
class LineKeeper
{
public:
    void Write(const ShaderToken& token) { Write(token.text, token.line); }

    void Write(std::string_view piece, int atLine)
    {
        MoveTo(atLine);
        text += piece;
        text += ' ';
    }

    void MoveTo(int newLine)
    {
        if (newLine >= line && newLine < line + 4)
            text.append(static_cast<size_t>(newLine - line), '\n');
        else
            text += "\n#line " + std::to_string(newLine) + "\n";
        line = newLine;
    }

    std::string text;

private:
    int line = -10;
};

class EntryWriter
{
public:
    // The function must have a stage. Source and entry are kept as references, and stageIn and
    // uniforms point into the entry's parameters, so the parsed source has to outlive this object.
    EntryWriter(const ShaderSource& shaderSource, const ShaderFunction& entryFunction, ShaderError& firstError)
        : source(shaderSource), entry(entryFunction), error(firstError), isVertex(*entry.stage == Stage::Vertex),
          result(std::make_shared<Function>())
    {
    }

    std::shared_ptr<Function> Run()
    {
        result->name = entry.name;
        result->stage = *entry.stage;
        for (const ShaderVariable& parameter : entry.parameters)
            ReadParameter(parameter);

        output.text = Opening;
        // The bias in this macro is only allowed in fragment shaders, so vertex functions do
        // without it.
        if (!isVertex)
            output.text += FragmentSampling;
        for (const Argument& argument : result->arguments)
            DeclareArgument(argument);
        WriteStructs();
        for (const ShaderConstant& constant : source.constants)
            WriteConstant(constant);
        WriteHelpers();
        WriteFunction(entry);
        WriteMain();
        result->translated = std::move(output.text);
        return result;
    }

private:
    void ReadParameter(const ShaderVariable& parameter)
    {
        const std::string& mark = parameter.mark.name;
        if (mark == "stage_in")
            stageIn = &parameter;
        else if (mark == "buffer")
            ReadUniforms(parameter);
        else if (mark == "texture" && parameter.type == "texture2d")
            AddArgument(parameter, ArgumentKind::Texture, MaxTextures);
        else if (mark == "sampler")
            AddArgument(parameter, ArgumentKind::Sampler, 1);
        else
            error.Set(parameter.line, "the argument " + parameter.name + " has no known [[place]]");
    }

    // The limit itself is already too high. An argument counts as read if its name appears
    // anywhere in the entry's body; helpers needn't be searched, as they don't see the entry's
    // parameters. The returned reference is valid only until the next argument is added.
    Argument& AddArgument(const ShaderVariable& parameter, ArgumentKind kind, int limit)
    {
        if (parameter.mark.index < 0 || parameter.mark.index >= limit)
            error.Set(parameter.line, "the index of " + parameter.name + " is too high");
        bool isRead = std::any_of(entry.body.begin(), entry.body.end(),
                                  [&](const ShaderToken& token) { return token.Is(parameter.name); });
        return result->arguments.emplace_back(Argument{parameter.name, kind, parameter.mark.index, isRead, {}, 0});
    }

    void ReadUniforms(const ShaderVariable& parameter)
    {
        const ShaderStruct* layout = source.FindStruct(parameter.type);
        if (!layout)
            return error.Set(parameter.line, parameter.name + " must be a struct");
        if (parameter.mark.index != UniformBufferIndex)
            return error.Set(parameter.line, parameter.name + " must be buffer 1");

        uniforms = &parameter;
        Argument& argument = AddArgument(parameter, ArgumentKind::Buffer, UniformBufferIndex + 1);
        // Each member starts at the next multiple of its alignment: after 4 bytes, a member with
        // alignment 8 goes to offset 8. The total is rounded up to the largest alignment. A member
        // that isn't an array has the length 0 and counts as one element.
        size_t offset = 0;
        size_t alignment = 4;
        for (const ShaderVariable& member : layout->members)
        {
            const DataTypeInfo* info = FindDataType(member.type);
            if (!info)
                return error.Set(member.line, "a buffer can't hold the type " + member.type);
            offset = RoundUp(offset, info->alignment);
            argument.members.push_back({member.name, offset, info->type, member.arrayLength});
            offset += info->size * static_cast<size_t>(std::max(member.arrayLength, 1));
            alignment = std::max(alignment, info->alignment);
        }
        argument.dataSize = RoundUp(offset, alignment);
    }

    // Uniforms of both stages share one namespace in a linked program, so each stage has its own
    // name for its data.
    std::string_view DataName() const { return isVertex ? VertexDataName : FragmentDataName; }

    std::string ElementName(std::string_view member) const
    {
        return std::string(DataName()) + "_" + std::string(member);
    }

    void DeclareArgument(const Argument& argument)
    {
        if (argument.kind == ArgumentKind::Texture)
            output.text += "uniform sampler2D texture" + std::to_string(argument.index) + ";\n";
        if (argument.kind != ArgumentKind::Buffer || argument.dataSize == 0)
            return;
        // The data is declared as whole vec4 slots of 16 bytes, so 20 bytes need 2 slots. Empty
        // data was skipped above, because GLSL has no arrays of length 0.
        size_t slots = RoundUp(argument.dataSize, 16) / 16;
        output.text += "uniform vec4 " + std::string(DataName()) + "[" + std::to_string(slots) + "];\n";
        for (const StructMember& member : argument.members)
        {
            if (member.arrayLength > 0)
                DeclareElementAccess(member);
        }
    }

    // The index text is added behind the slot number, so it must begin with an operator: offset 36
    // and " + i" give [2 + i].
    std::string Slot(size_t offset, std::string_view index = "") const
    {
        return std::string(DataName()) + "[" + std::to_string(offset / 16) + std::string(index) + "]";
    }

    // Each column of a matrix takes 16 bytes, even if it has only three values.
    std::string ReadAt(const StructMember& member, std::string_view index = "") const
    {
        static constexpr std::string_view Places = "xyzw";
        // The first component within the slot. A Float2 at offset 24 lies in slot 1 at place 24 %
        // 16 / 4 = 2, so it is read as "zw". This relies on aligned offsets, since no member may
        // cross into the next slot by a part of a vector.
        size_t place = member.offset % 16 / 4;
        auto column = [&](size_t number) { return Slot(member.offset + 16 * number, index); };
        switch (member.type)
        {
        case DataType::Float: return column(0) + "." + std::string(Places.substr(place, 1));
        case DataType::Float2: return column(0) + "." + std::string(Places.substr(place, 2));
        case DataType::Float3: return column(0) + ".xyz";
        case DataType::Float4: return column(0);
        case DataType::Float3x3: return "mat3(" + column(0) + ".xyz, " + column(1) + ".xyz, " + column(2) + ".xyz)";
        case DataType::Float4x4:
            return "mat4(" + column(0) + ", " + column(1) + ", " + column(2) + ", " + column(3) + ")";
        }
        return {};
    }

    // Writes a GLSL function that reads one element, as small elements share slots. For floats at
    // offset 20, element 5 gives i = 1 + 5 = 6, slot 1 + (6 >> 2) = 2 and component 6 & 3 = 2,
    // which is byte 40 = 20 + 5 * 4. A Float2 shares its slot with one other; larger types step by
    // whole slots, four for a 4x4 matrix.
    void DeclareElementAccess(const StructMember& member)
    {
        const DataTypeInfo& info = InfoOf(member.type);
        std::string start = std::string(info.translated) + " " + ElementName(member.name) + "(int i) { ";
        std::string place = std::to_string(member.offset % 16 / info.size) + " + i";
        if (member.type == DataType::Float)
            start += "i = " + place + "; return " + Slot(member.offset, " + (i >> 2)") + "[i & 3]; }\n";
        else if (member.type == DataType::Float2)
            start += "i = " + place + "; vec4 s = " + Slot(member.offset, " + (i >> 1)") +
                     "; return (i & 1) == 0 ? s.xy : s.zw; }\n";
        else
            start += "return " + ReadAt(member, " + i * " + std::to_string(info.size / 16)) + "; }\n";
        output.text += start;
    }

    void WriteStructs()
    {
        for (const ShaderStruct& layout : source.structs)
        {
            // The uniform struct doesn't exist in GLSL, as its members are read straight from the
            // vec4 array.
            if (uniforms && layout.name == uniforms->type)
                continue;
            output.Write("struct " + TranslateWord(layout.name) + " {", layout.line);
            for (const ShaderVariable& member : layout.members)
                output.Write(Declaration(member) + ";", member.line);
            // Uses the last member's line, because going back to the struct's first line would
            // need another #line.
            output.Write("};", layout.members.empty() ? layout.line : layout.members.back().line);
        }
    }

    static std::string Declaration(const ShaderVariable& variable)
    {
        // GLSL has no references, so a writable parameter is copied in and out with inout.
        std::string length = variable.arrayLength > 0 ? "[" + std::to_string(variable.arrayLength) + "]" : "";
        return (variable.isWritable ? "inout " : "") + TranslateWord(variable.type) + " " +
               TranslateWord(variable.name) + length;
    }

    void WriteConstant(const ShaderConstant& constant)
    {
        output.Write("const " + Declaration(constant.variable) + " =", constant.variable.line);
        bool isList = constant.value.size() > 1 && constant.value.front().Is("{");
        if (isList)
        {
            // GLSL ES 3.00 has no lists in braces. The outer pair is dropped and an array
            // constructor written instead: {1.0, 2.0} becomes float[](1.0, 2.0).
            ShaderTokens elements(constant.value.begin() + 1, constant.value.end() - 1);
            output.Write(TranslateWord(constant.variable.type) + "[](", constant.variable.line);
            WriteTokens(elements);
            output.text += ")";
        }
        else
        {
            WriteTokens(constant.value);
        }
        output.text += "; ";
    }

    // Only writes the helpers that this function calls, because others may use features that its stage doesn't have.
    void WriteHelpers()
    {
        // Each helper is put into open only when it is first reached, so helpers that call each
        // other don't keep the search going. They are written in the order of the source below,
        // since GLSL also wants a function declared before its use.
        std::set<const ShaderFunction*> reached;
        std::vector<const ShaderFunction*> open = {&entry};
        while (!open.empty())
        {
            const ShaderFunction* user = open.back();
            open.pop_back();
            for (const ShaderFunction& helper : source.functions)
            {
                bool isUsed = !helper.stage && std::any_of(user->body.begin(), user->body.end(),
                                                           [&](const ShaderToken& t) { return t.Is(helper.name); });
                if (isUsed && reached.insert(&helper).second)
                    open.push_back(&helper);
            }
        }
        for (const ShaderFunction& helper : source.functions)
        {
            if (reached.contains(&helper))
                WriteFunction(helper);
        }
    }

    void WriteFunction(const ShaderFunction& function)
    {
        std::string parameters;
        for (const ShaderVariable& parameter : function.parameters)
        {
            // An entry function keeps only its stage_in parameter, because its buffer and textures
            // are global uniforms in GLSL.
            if (function.stage && &parameter != stageIn)
                continue;
            parameters += (parameters.empty() ? "" : ", ") + Declaration(parameter);
        }
        output.Write(TranslateWord(function.returnType) + " " + TranslateWord(function.name) + "(" + parameters + ")",
                     function.line);
        // Names of uniforms and textures are replaced only in the entry's body. In a helper the
        // same name can be a parameter or variable of its own.
        isEntryBody = function.stage.has_value();
        WriteTokens(function.body);
        isEntryBody = false;
    }

    const Argument* FindTexture(const ShaderToken& token) const
    {
        for (const Argument& argument : result->arguments)
        {
            if (isEntryBody && argument.kind == ArgumentKind::Texture && token.Is(argument.name))
                return &argument;
        }
        return nullptr;
    }

    void WriteTokens(const ShaderTokens& tokens)
    {
        // True means that the bracket was opened as a call to an element function, so its end has
        // to be written differently.
        std::vector<bool> closesCall; // for each open square bracket
        for (size_t i = 0; i < tokens.size() && !error.IsSet(); ++i)
        {
            const ShaderToken& token = tokens[i];
            // A name behind a dot is a member of something else and must not be taken for an
            // argument of the same name.
            bool isMember = i > 0 && tokens[i - 1].Is(".");
            if (token.Is("metal") && i + 1 < tokens.size() && tokens[i + 1].Is("::"))
                ++i;
            else if (token.kind == ShaderToken::Kind::Number)
                WriteNumber(token);
            else if (token.Is("[") || token.Is("]"))
                WriteBracket(token, closesCall);
            else if (!token.IsIdentifier())
                output.Write(token);
            else if (isEntryBody && uniforms && !isMember && token.Is(uniforms->name))
                i = WriteUniform(tokens, i, closesCall);
            else if (const Argument* texture = isMember ? nullptr : FindTexture(token))
                i = WriteSample(tokens, i, *texture);
            else
                output.Write(TranslateWord(token.text), token.line);
        }
    }

    void WriteNumber(const ShaderToken& token)
    {
        std::string text = token.text;
        bool isHexadecimal = text.starts_with("0x");
        // GLSL knows no suffix h and the f isn't needed. In hexadecimal numbers f is a digit, so
        // 0x1f stays whole.
        if (!isHexadecimal && (text.back() == 'f' || text.back() == 'h'))
            text.pop_back();
        output.Write(text, token.line);
    }

    // Finds the partner of each closing bracket by a stack. In "u.list[a[0]]" the stack is true,
    // false: the inner bracket ends as "]", the outer one as "))", which closes the int( and the
    // call.
    void WriteBracket(const ShaderToken& token, std::vector<bool>& closesCall)
    {
        if (token.Is("["))
        {
            closesCall.push_back(false);
            return output.Write(token);
        }
        bool isCall = !closesCall.empty() && closesCall.back();
        if (!closesCall.empty())
            closesCall.pop_back();
        output.Write(isCall ? "))" : "]", token.line);
    }

    // "u.name" and "u.name[index]"; returns the last token used.
    size_t WriteUniform(const ShaderTokens& tokens, size_t at, std::vector<bool>& closesCall)
    {
        const Argument& block = *std::find_if(result->arguments.begin(), result->arguments.end(),
                                              [](const Argument& a) { return a.kind == ArgumentKind::Buffer; });
        int line = tokens[at].line;
        // Looking three tokens ahead is possible for every member access, because a body ends with
        // its closing brace.
        if (at + 3 >= tokens.size() || !tokens[at + 1].Is("."))
        {
            error.Set(line, uniforms->name + " can't be used as a whole, only its members");
            return at;
        }
        const std::string& name = tokens[at + 2].text;
        auto member = std::find_if(block.members.begin(), block.members.end(),
                                   [&](const StructMember& candidate) { return candidate.name == name; });
        if (member == block.members.end())
            error.Set(line, uniforms->type + " has no member " + name);
        else if (member->arrayLength == 0)
            output.Write(ReadAt(*member), line);
        else if (!tokens[at + 3].Is("["))
            error.Set(line, "the array " + name + " can't be used as a whole, only its elements");
        else
        {
            // The opening bracket is used up here, so it is noted for WriteBracket by hand. int()
            // is needed because GLSL ES doesn't convert an unsigned index by itself.
            closesCall.push_back(true);
            output.Write(ElementName(name) + "(int(", line);
            return at + 3;
        }
        return at + 2;
    }

    // "name.sample(sampler, " turns into "sample_picture(textureN, ".
    size_t WriteSample(const ShaderTokens& tokens, size_t at, const Argument& texture)
    {
        // The sampler must be a plain name followed by a comma. Everything up to that comma is
        // replaced, and the position and the closing bracket are then written by WriteTokens as
        // usual. The sampler itself vanishes, as a sampler2D includes it.
        bool isSample = at + 5 < tokens.size() && tokens[at + 1].Is(".") && tokens[at + 2].Is("sample") &&
                        tokens[at + 3].Is("(") && tokens[at + 5].Is(",");
        bool isKnownSampler = isSample && std::any_of(result->arguments.begin(), result->arguments.end(),
                                                      [&](const Argument& argument) {
                                                          return argument.kind == ArgumentKind::Sampler &&
                                                                 tokens[at + 4].Is(argument.name);
                                                      });
        if (!isKnownSampler)
        {
            error.Set(tokens[at].line, texture.name + " can only be used as " + texture.name +
                                           ".sample(s, position), with a sampler argument s");
            return at;
        }
        output.Write((isVertex ? "texture(texture" : "sample_picture(texture") + std::to_string(texture.index) + ",",
                     tokens[at].line);
        return at + 5;
    }

    bool IsMemberRead(const std::string& name) const
    {
        const ShaderTokens& body = entry.body;
        for (size_t i = 0; i + 2 < body.size(); ++i)
        {
            // Without a dot behind it the input is used as a whole, for example handed to a
            // helper, so each member counts as read.
            if (body[i].Is(stageIn->name) && (!body[i + 1].Is(".") || body[i + 2].Is(name)))
                return true;
        }
        return false;
    }

    const ShaderStruct* StructOf(const std::string& type, int line)
    {
        const ShaderStruct* layout = source.FindStruct(type);
        if (!layout)
            error.Set(line, type + " must be a struct");
        return layout;
    }

    void WriteMain()
    {
        // This has to come first, because StageInput also fills declarations, which must stand in
        // front of main.
        std::string call = TranslateWord(entry.name) + "(" + (stageIn ? StageInput() : "") + ")";
        output.text += "\n";
        if (!isVertex)
        {
            output.text += declarations + "out vec4 fragmentColour;\nvoid main() { fragmentColour = " + call + "; }\n";
            return;
        }

        const ShaderStruct* varyings = StructOf(entry.returnType, entry.line);
        std::string assignments;
        std::string position;
        for (const ShaderVariable& member : varyings ? varyings->members : std::vector<ShaderVariable>())
        {
            std::string value = "result." + TranslateWord(member.name);
            // The position goes to gl_Position and isn't handed on as a varying; a fragment
            // function reads gl_FragCoord in its place.
            if (member.mark.name == "position")
                position = value;
            else
                assignments += DeclareVarying(member, "out") + " = " + value + "; ";
        }
        if (position.empty())
            error.Set(entry.line, entry.returnType + " has no [[position]]");

        // Depth ranges from 0 to 1 in our sources and from -1 to 1 in OpenGL. Row 0 of every target is its top.
        output.text += declarations + "void main() { " + TranslateWord(entry.returnType) + " result = " + call + "; " +
                       assignments + "vec4 p = " + position +
                       "; gl_Position = vec4(p.x, -p.y, 2.0 * p.z - p.w, p.w); }\n";
    }

    // Both stages build the name from the member's name, and GLSL links varyings by name. So the
    // struct returned by the vertex function and the input of the fragment function must use the
    // same member names.
    std::string DeclareVarying(const ShaderVariable& member, std::string_view direction)
    {
        if (!FindDataType(member.type) && !member.type.starts_with("half"))
            error.Set(member.line, member.type + " can't be handed to the fragment function");
        declarations += std::string(direction) + " " + TranslateWord(member.type) + " varying_" + member.name + ";\n";
        return "varying_" + member.name;
    }

    std::string StageInput()
    {
        const ShaderStruct* layout = StructOf(stageIn->type, stageIn->line);
        std::string values;
        // The values must stay in the order of the members, because a GLSL struct constructor
        // assigns them by position. Sorting the attributes afterwards changes only the list in the
        // result.
        for (const ShaderVariable& member : layout ? layout->members : std::vector<ShaderVariable>())
        {
            std::string value = isVertex                         ? DeclareAttribute(member)
                                : member.mark.name == "position" ? "gl_FragCoord"
                                                                 : DeclareVarying(member, "in");
            values += (values.empty() ? "" : ", ") + value;
        }
        std::sort(result->attributes.begin(), result->attributes.end(),
                  [](const VertexAttribute& a, const VertexAttribute& b) { return a.index < b.index; });
        return TranslateWord(stageIn->type) + "(" + values + ")";
    }

    std::string DeclareAttribute(const ShaderVariable& member)
    {
        const DataTypeInfo* info = FindDataType(member.type);
        // The comparison relies on the order of DataType, in which the matrices come after Float4.
        // An attribute has one location here, but a matrix would take one per column.
        if (member.mark.name != "attribute" || !info || info->type > DataType::Float4)
            error.Set(member.line, member.name + " must be a float type with an [[attribute(n)]]");
        else
            result->attributes.push_back({member.name, member.mark.index, info->type, IsMemberRead(member.name)});
        declarations += "layout(location = " + std::to_string(member.mark.index) + ") in " +
                        TranslateWord(member.type) + " attribute_" + member.name + ";\n";
        return "attribute_" + member.name;
    }

    const ShaderSource& source;
    const ShaderFunction& entry;
    ShaderError& error;
    bool isVertex;
    std::shared_ptr<Function> result;
    // Null if the function has no such parameter, just like uniforms.
    const ShaderVariable* stageIn = nullptr;
    const ShaderVariable* uniforms = nullptr;
    bool isEntryBody = false;
    LineKeeper output;
    // The in and out variables, collected while the call and the assignments of main are put
    // together.
    std::string declarations;
};

}

std::vector<std::shared_ptr<Function>> TranslateShader(std::string_view text, ShaderError& error)
{
    ShaderSource source = ParseShader(PreprocessShader(text, error), error);
    std::vector<std::shared_ptr<Function>> functions;
    // Each entry function gets a text of its own, because every stage is compiled alone. After an
    // error the list may be incomplete and its last text cut short, so callers have to look at
    // error before they use it.
    for (const ShaderFunction& function : source.functions)
    {
        if (function.stage && !error.IsSet())
            functions.push_back(EntryWriter(source, function, error).Run());
    }
    return functions;
}

}
