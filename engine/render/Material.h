#pragma once

#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Material;
using MaterialPtr = std::shared_ptr<Material>;

/// A material: a shader with values for its properties. Renderers share materials until somebody asks one of
/// them for its own. Properties that the shader does not know can be set and read, and change nothing.
class Material
{
public:
	explicit Material(std::string_view shader, std::string name = {});
	explicit Material(const Shader& shader, std::string name = {});

	/// A copy whose name ends in " (Instance)".
	MaterialPtr MakeInstance() const;

	/// "Face" or "Face (Instance)".
	const std::string& Name() const { return _name; }
	/// "Face" in either case.
	std::string_view BaseName() const;
	void SetName(std::string name) { _name = std::move(name); }

	const Shader& GetShader() const { return *_shader; }
	const std::string& ShaderName() const { return _shader->name; }
	/// Keeps all values.
	void SetShader(std::string_view name);

	bool Has(std::string_view property) const { return KindOf(property) != ePropertyKind::None; }
	ePropertyKind KindOf(std::string_view property) const;

	void SetFloat(std::string_view property, float value);
	void SetInt(std::string_view property, int value);
	void SetColor(std::string_view property, const Color& value);
	void SetVector(std::string_view property, const Vec4& value);
	void SetTexture(std::string_view property, TexturePtr texture);
	void SetTextureOffset(std::string_view property, const Vec2& offset);
	void SetTextureScale(std::string_view property, const Vec2& scale);

	float GetFloat(std::string_view property) const { return GetVector(property).x; }
	int GetInt(std::string_view property) const { return static_cast<int>(GetVector(property).x); }
	Color GetColor(std::string_view property) const;
	Vec4 GetVector(std::string_view property) const;
	TexturePtr GetTexture(std::string_view property) const;
	Vec2 GetTextureOffset(std::string_view property) const;
	Vec2 GetTextureScale(std::string_view property) const;

	void SetKeyword(std::string_view keyword, bool on);
	bool HasKeyword(std::string_view keyword) const;

	/// "Outline", "ShadowCaster" and the like.
	void SetPass(std::string_view pass, bool on);
	bool HasPass(std::string_view pass) const;

	/// The render queue; the shader's own unless it was set. -1 gives it back to the shader.
	void SetQueue(int queue) { _queue = queue; }
	int Queue() const;
	bool IsTransparent() const { return Queue() > 2500; }
	/// "RenderType" is the one that extra passes ask for.
	void SetTag(std::string_view tag, std::string value);
	std::string Tag(std::string_view tag) const;

	// For the renderer

	struct Value
	{
		std::string name;
		ePropertyKind kind;
		Vec4 value{ 0 };
		TexturePtr texture;
		Vec4 scaleOffset{ 1, 1, 0, 0 };
	};
	const std::vector<Value>& Values() const { return _values; }
	const std::vector<std::string>& Keywords() const { return _keywords; }
	/// Rises with every change.
	std::uint32_t Version() const { return _version; }
	mutable DeviceDataPtr device;

private:
	Value& Set(std::string_view property, ePropertyKind kind);
	const Value* Find(std::string_view property) const;
	template <class T>
	void Change(T& place, const T& value);
	void List(std::vector<std::string>& list, std::string_view name, bool listed);

	std::string _name;
	const Shader* _shader;
	std::vector<Value> _values;
	std::vector<std::string> _keywords;
	std::vector<std::string> _passesOff;
	std::vector<std::pair<std::string, std::string>> _tags;
	int _queue = -1;
	std::uint32_t _version = 1;
};
