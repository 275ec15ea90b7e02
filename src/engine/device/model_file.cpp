/*
 * Turns a glTF file into one MeshData in the engine's own axes. The reader's constructor loads the
 * JSON and the buffers, then Read walks the nodes of one scene, multiplying their matrices on the
 * way down, and AddPart appends triangles whose corners are already placed. Indices are gathered
 * by material and joined at the end, so the number of a part is the number of its material in the
 * file. Damaged input ends in an exception, which ReadModel passes on with the path.
 */
#include <cstring>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/device/matrix.h"
#include "engine/device/mesh.h"

namespace Engine {

namespace {

using Json = nlohmann::json;

// Each letter adds 6 bits, and a byte is taken as soon as 8 are unread. "TQ==" gives 19 and 16, 12
// bits with the value 1232; shifted right by 4 that is 77, the letter M. The first letter outside
// the alphabet, such as the padding, ends the text, and leftover bits are dropped.
std::string DecodeBase64(std::string_view text) {
    std::string bytes;
    uint32_t bits = 0, count = 0;
    for (const char letter : text) {
        constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
        const size_t value = alphabet.find(letter);
        if (value == alphabet.npos) break;
        bits = bits << 6 | uint32_t(value);
        if ((count += 6) >= 8) bytes += char(bits >> (count -= 8));
    }
    return bytes;
}

/// Reads the triangles of all nodes of a file into one mesh, with one part for each material.
class ModelReader {
public:
    explicit ModelReader(const std::string& path) : path_(path) {
        std::string text = Resources::Store().Read(path), binary;
        if (text.starts_with("glTF")) {
            // A head of 12 bytes, then chunks: length, kind, bytes.
            const size_t length = Number<uint32_t>(text, 12);
            // With 100 bytes of JSON, these lie at 20 to 119, the head of the next chunk at 120 to
            // 127 and its bytes from 128. This must come before the text is cut down to the JSON.
            if (text.size() >= 28 + length) binary = text.substr(28 + length);
            text = text.substr(20, length);
        }
        root_ = Json::parse(text);
        for (const Json& buffer : root_.value("buffers", Json::array())) {
            const std::string uri = buffer.value("uri", "");
            const size_t comma = uri.find(',');
            if (uri.empty())
                buffers_.push_back(binary);
            else if (uri.starts_with("data:"))
                buffers_.push_back(DecodeBase64(std::string_view(uri).substr(comma + 1)));
            else
                buffers_.push_back(Resources::Store().Read(path.substr(0, path.rfind('/') + 1) + uri));
        }
    }

    MeshData Read() {
        // At least one list, so that triangles without a material have a place under 0.
        const size_t materials = std::max<size_t>(root_.value("materials", Json::array()).size(), 1);
        indices_.resize(materials);
        const Json scenes = root_.value("scenes", Json::array());
        if (scenes.empty()) throw std::runtime_error("no scene");
        for (const size_t node : scenes.at(root_.value("scene", size_t{0})).value("nodes", Json::array())) {
            AddNode(node, Matrix(), 0);
        }
        // A material without triangles still gets an empty part, else later parts would slide to
        // the wrong material. Lists of 6 and 3 indices become {0, 6} and {6, 3}.
        for (const auto& part : indices_) {
            mesh_.Parts.push_back({uint32_t(mesh_.Indices.size()), uint32_t(part.size())});
            mesh_.Indices.insert(mesh_.Indices.end(), part.begin(), part.end());
        }
        return std::move(mesh_);
    }

private:
    template <class T>
    static T Number(const std::string& bytes, size_t offset) {
        T number;
        // Two comparisons, because offset plus size could wrap round for a huge offset.
        if (offset > bytes.size() || bytes.size() - offset < sizeof number) throw std::runtime_error("too short");
        std::memcpy(&number, bytes.data() + offset, sizeof number);
        return number;
    }

    /// The numbers of an accessor, `width` for each element.
    std::vector<float> Numbers(size_t index, size_t width) const {
        const Json& accessor = root_.at("accessors").at(index);
        const Json& view = root_.at("bufferViews").at(accessor.at("bufferView").get<size_t>());
        const std::string& bytes = buffers_.at(view.at("buffer").get<size_t>());
        const int kind = accessor.at("componentType");
        const size_t size = kind <= 5121 ? 1 : kind <= 5123 ? 2 : 4, stride = view.value("byteStride", size * width);
        const size_t start = view.value("byteOffset", size_t{0}) + accessor.value("byteOffset", size_t{0});
        const size_t count = accessor.at("count");
        // Checked before memory is reserved, so that a damaged count cannot ask for an absurd
        // amount.
        if (count > bytes.size()) throw std::runtime_error("too short");

        std::vector<float> numbers;
        numbers.reserve(count * width);
        for (size_t i = 0; i < count * width; ++i) {
            // Three floats for each element, tightly packed, have a stride of 12: number 4 is the
            // second one of element 1, at 12 + 4 = 16. With a stride of 32 it is at 36.
            const size_t at = start + i / width * stride + i % width * size;
            switch (kind) {
                case 5121:
                    numbers.push_back(Number<uint8_t>(bytes, at));
                    break;
                case 5123:
                    numbers.push_back(Number<uint16_t>(bytes, at));
                    break;
                case 5125:
                    numbers.push_back(float(Number<uint32_t>(bytes, at)));
                    break;
                case 5126:
                    numbers.push_back(Number<float>(bytes, at));
                    break;
                default:
                    throw std::runtime_error("unknown kind of numbers");
            }
        }
        return numbers;
    }

    void AddNode(size_t index, const Matrix& parent, int depth) {
        // A node that is its own descendant would otherwise recurse until the stack is full.
        if (depth > 64) throw std::runtime_error("nodes below themselves");
        const Json& node = root_.at("nodes").at(index);
        const Matrix place = parent * Placement(node);
        if (node.contains("mesh")) {
            for (const Json& part : root_.at("meshes").at(node["mesh"].get<size_t>()).at("primitives")) {
                // 4 means separate triangles, also the default; lines, points and strips are left
                // out.
                if (part.value("mode", 4) == 4) AddPart(part, place);
            }
        }
        for (const size_t child : node.value("children", Json::array())) AddNode(child, place, depth + 1);
    }

    static Matrix Placement(const Json& node) {
        Matrix matrix;
        if (node.contains("matrix")) {
            // The file lists column after column: entry 13 is column 3, row 1, the shift along y.
            for (size_t i = 0; i < 16; ++i) matrix.Columns[i / 4][i % 4] = node["matrix"].at(i);
            return matrix;
        }
        const auto move = node.value("translation", std::array<float, 3>{});
        const auto turn = node.value("rotation", std::array<float, 4>{0, 0, 0, 1});
        const auto scale = node.value("scale", std::array<float, 3>{1, 1, 1});
        const Quaternion rotation{turn[0], turn[1], turn[2], turn[3]};
        const Vector3 axes[] = {Vector3::Right, Vector3::Up, Vector3::Forward};
        for (size_t i = 0; i < 3; ++i) {
            const Vector3 axis = rotation * axes[i] * scale[i];
            const float column[] = {axis.X, axis.Y, axis.Z};
            std::copy_n(column, 3, matrix.Columns[i]);
        }
        std::copy_n(move.data(), 3, matrix.Columns[3]);
        return matrix;
    }

    /// From the file's axes to ours: there, x points to the left.
    static Vector3 Apply(const Matrix& m, const float* v, float w) {
        // Positions come with w = 1; directions with w = 0, so that the shift in the last column
        // does not touch them.
        const auto row = [&](int i) {
            return m.Columns[0][i] * v[0] + m.Columns[1][i] * v[1] + m.Columns[2][i] * v[2] + m.Columns[3][i] * w;
        };
        return {-row(0), row(1), row(2)};
    }

    void AddPart(const Json& part, const Matrix& place) {
        const Json& attributes = part.at("attributes");
        const std::vector<float> positions = Numbers(attributes.at("POSITION"), 3);
        const size_t count = positions.size() / 3;
        const auto optional = [&](const char* name, size_t width) {
            std::vector<float> numbers;
            if (attributes.contains(name)) numbers = Numbers(attributes[name], width);
            // Fills up with zeros what is absent or shorter than the positions, so the loop below
            // may index by vertex.
            numbers.resize(count * width);
            return numbers;
        };
        const std::vector<float> normals = optional("NORMAL", 3), uvs = optional("TEXCOORD_0", 2);

        const size_t material = part.value("material", size_t{0});
        Color color;
        if (part.contains("material")) {
            const Json surface = root_.at("materials").at(material).value("pbrMetallicRoughness", Json::object());
            const auto factor = surface.value("baseColorFactor", std::array<float, 4>{1, 1, 1, 1});
            // The file counts light, we count what the eye sees.
            const auto seen = [](float light) { return std::pow(light, 1 / 2.2f); };
            // Half the light, 0.5, becomes about 0.73. Alpha is no light and stays.
            color = {seen(factor[0]), seen(factor[1]), seen(factor[2]), factor[3]};
        }

        // The file counts corners from 0 in each primitive, but all of them share one list of
        // vertices here.
        const uint32_t base = uint32_t(mesh_.Vertices.size());
        for (size_t i = 0; i < count; ++i) {
            mesh_.Vertices.push_back({Apply(place, &positions[3 * i], 1),
                                      Apply(place, &normals[3 * i], 0).Normalized(),
                                      {uvs[2 * i], 1 - uvs[2 * i + 1]},
                                      {},
                                      Pixel::Of(color)});
        }
        std::vector<float> corners(count);
        if (part.contains("indices"))
            corners = Numbers(part["indices"], 1);
        else
            for (size_t i = 0; i < count; ++i) corners[i] = float(i);
        // One or two corners left over at the end are ignored.
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            for (const size_t corner : {i, i + 2, i + 1}) {  // mirrored, they run the other way round
                // Must be tested before the base is added: afterwards a wrong corner could hit a
                // vertex of another primitive.
                if (corners[corner] >= float(count)) throw std::runtime_error("a corner that does not exist");
                indices_.at(material).push_back(base + uint32_t(corners[corner]));
            }
        }
    }

    std::string path_;
    Json root_;
    std::vector<std::string> buffers_;
    std::vector<std::vector<uint32_t>> indices_;  // by material
    MeshData mesh_;
};

}  // namespace

// Whatever standard exception the reader throws, from JSON, files or its own checks, leaves as a
// runtime_error.
MeshData ReadModel(const std::string& path) {
    try {
        return ModelReader(path).Read();
    } catch (const std::exception& error) {
        throw std::runtime_error("The model " + path + " cannot be read: " + error.what());
    }
}

}  // namespace Engine
