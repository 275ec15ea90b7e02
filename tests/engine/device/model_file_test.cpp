/*
 * Writes small glTF files into a temporary folder and reads them back with ReadModel, to check the
 * change of axes and the refusal of damaged data. Model builds the text around one fixed square,
 * and Read stores it, points Resources at the folder and loads it.
 */
#include <filesystem>
#include <fstream>

#include "engine/assets/resources.h"
#include "engine/device/mesh.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

/// A square of 4 m in the plane z = 0 that looks along z, moved by 1 m to the left: 48 bytes of corners, 12 of indices.
const std::string square = "AAAAwAAAAMAAAAAAAAAAQAAAAMAAAAAAAAAAQAAAAEAAAAAAAAAAwAAAAEAAAAAAAAABAAIAAAACAAMA";

// Four corners of three floats take 48 bytes and six short indices take 12, together 60. The
// argument changes only the count that the file claims, not its data. The buffer text is put in
// after a number, so it must begin with a comma.
std::string Model(const std::string& buffer, int corners = 4) {
    return R"({"scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0, "translation": [1, 0, 0]}],
        "materials": [{"pbrMetallicRoughness": {"baseColorFactor": [1, 0, 0, 1]}}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "indices": 1, "material": 0}]}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": )" +
           std::to_string(corners) + R"(, "type": "VEC3"},
                      {"bufferView": 1, "componentType": 5123, "count": 6, "type": "SCALAR"}],
        "bufferViews": [{"buffer": 0, "byteLength": 48}, {"buffer": 0, "byteOffset": 48, "byteLength": 12}],
        "buffers": [{"byteLength": 60)" +
           buffer + "}]}";
}

}  // namespace

class ModelFileTest : public TestWorld {
protected:
    ModelFileTest() { std::filesystem::create_directories(folder_); }
    ~ModelFileTest() override { Resources::SetFolder(before_); }

    MeshData Read(const std::string& name, const std::string& bytes) {
        // The temporary stream closes at the end of this statement, so the bytes are on the disk
        // before the model is read.
        std::ofstream(folder_ / name, std::ios::binary) << bytes;
        Resources::SetFolder(folder_);
        return ReadModel(name);
    }

private:
    // Taken before the first Read changes the folder, which is shared by all tests of the process.
    const std::filesystem::path before_ = Resources::Folder(), folder_ = testing::TempDir() + "/models";
};

TEST_F(ModelFileTest, ReadsTrianglesInOurAxes) {
    const MeshData mesh =
        Read("square.gltf", Model(R"(, "uri": "data:application/octet-stream;base64,)" + square + '"'));
    ASSERT_EQ(mesh.Vertices.size(), 4u);
    // The node moves the mesh by 1 along x, then x changes its sign: -2 + 1 = -1, which is read as
    // 1.
    EXPECT_EQ(mesh.Vertices[0].Position, Vector3(1, -2, 0)) << "x points the other way";
    EXPECT_EQ(mesh.Vertices[0].Color, (Pixel{255, 0, 0, 255}));
    ASSERT_EQ(mesh.Parts.size(), 1u);
    ASSERT_EQ(mesh.Indices.size(), 6u);
    const auto corner = [&](int i) { return mesh.Vertices[mesh.Indices[i]].Position; };
    // Mirroring one axis turns a triangle round, so the order of its corners has to be swapped to
    // keep its front.
    EXPECT_GT(Cross(corner(1) - corner(0), corner(2) - corner(0)).Z, 0) << "looks along z as before";
}

TEST_F(ModelFileTest, RefusesDamagedFiles) {
    const std::string uri = R"(, "uri": "data:;base64,)" + square + '"';
    // A thousand corners would need 12,000 bytes, but the view holds 48.
    EXPECT_THROW(Read("long.gltf", Model(uri, 1000)), std::runtime_error);
    // With two corners claimed, the indices of the square point past the last one.
    EXPECT_THROW(Read("corners.gltf", Model(uri, 2)), std::runtime_error);
    EXPECT_THROW(Read("text.gltf", "no model"), std::runtime_error);
    // Only the four bytes of the mark, without the rest of the header.
    EXPECT_THROW(Read("short.glb", "glTF"), std::runtime_error);
}

}  // namespace Engine
