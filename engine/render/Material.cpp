/*
 * Keeps what a material sets over its shader: values, keywords, switched-off passes, tags and a
 * queue. The typed setters go through Set, which finds or adds a named value, and then Change,
 * which writes it and raises the version if it differs. Getters look at the material's own values
 * first, and numbers then fall back to the shader's defaults. Keywords and switched-off passes are
 * lists of names that share one routine. The shader is held by a plain pointer, so it has to
 * outlive the material.
 */
#include "engine/render/Material.h"

#include <algorithm>

constexpr std::string_view kInstance = " (Instance)";

Material::Material(std::string_view shader, std::string name) : Material(Shader::Get(shader), std::move(name)) {}

Material::Material(const Shader& shader, std::string name) : _name(name.empty() ? shader.name : std::move(name)), _shader(&shader)
{
}

MaterialPtr Material::MakeInstance() const
{
	// Starting from the base name keeps a copy of "Face (Instance)" from being called "Face
	// (Instance) (Instance)". The copy counts its own versions from 1 and has no device data yet,
	// while textures are shared by pointer.
	auto copy = std::make_shared<Material>(*_shader, std::string(BaseName()) + std::string(kInstance));
	copy->_values = _values;
	copy->_keywords = _keywords;
	copy->_passesOff = _passesOff;
	copy->_tags = _tags;
	copy->_queue = _queue;
	return copy;
}

std::string_view Material::BaseName() const
{
	// The result is a view into _name, so it must not be kept beyond a SetName or the life of the
	// material.
	const std::string_view name = _name;
	return name.ends_with(kInstance) ? name.substr(0, name.size() - kInstance.size()) : name;
}

void Material::SetShader(std::string_view name)
{
	_shader = &Shader::Get(name);
	++_version;
}

const Material::Value* Material::Find(std::string_view property) const
{
	for (const Value& value : _values)
		if (value.name == property)
			return &value;
	return nullptr;
}

// The reference lasts until the next value is added, because the vector may then move its
// elements.
Material::Value& Material::Set(std::string_view property, ePropertyKind kind)
{
	if (const Value* found = Find(property))
		return const_cast<Value&>(*found);
	++_version;
	const ShaderProperty* known = _shader->FindProperty(property);
	// The shader's kind wins over the caller's, and its default is the starting value. If that
	// default has 1 in x, a first SetFloat to 1 raises the version once, for the new entry, and
	// Change adds nothing.
	return _values.emplace_back(
		Value{ std::string(property), known != nullptr ? known->kind : kind, known != nullptr ? known->value : Vec4(0) });
}

ePropertyKind Material::KindOf(std::string_view property) const
{
	if (const ShaderProperty* known = _shader->FindProperty(property))
		return known->kind;
	return ePropertyKind::None;
}

template <class T>
void Material::Change(T& place, const T& value)
{
	// The renderer looks at a material again only when something in it is new.
	if (place == value)
		return;
	place = value;
	++_version;
}

void Material::SetFloat(std::string_view property, float value) { Change(Set(property, ePropertyKind::Float).value.x, value); }

void Material::SetInt(std::string_view property, int value)
{
	// Integers live as floats in x, where GetInt reads them back; beyond 16777216 not every
	// integer survives this.
	Change(Set(property, ePropertyKind::Int).value.x, static_cast<float>(value));
}

void Material::SetColor(std::string_view property, const Color& value)
{
	Change(Set(property, ePropertyKind::Color).value, { value.r, value.g, value.b, value.a });
}

void Material::SetVector(std::string_view property, const Vec4& value)
{
	Change(Set(property, ePropertyKind::Vector).value, value);
}

void Material::SetTexture(std::string_view property, TexturePtr texture)
{
	Change(Set(property, ePropertyKind::Texture).texture, texture);
}

void Material::SetTextureOffset(std::string_view property, const Vec2& offset)
{
	Vec4& place = Set(property, ePropertyKind::Texture).scaleOffset;
	// x and y hold the scale, z and w the offset, so each of the two setters passes the other's
	// half through unchanged.
	Change(place, Vec4(place.x, place.y, offset));
}

void Material::SetTextureScale(std::string_view property, const Vec2& scale)
{
	Vec4& place = Set(property, ePropertyKind::Texture).scaleOffset;
	Change(place, Vec4(scale, place.z, place.w));
}

Color Material::GetColor(std::string_view property) const
{
	const Vec4 value = GetVector(property);
	return { value.x, value.y, value.z, value.w };
}

Vec4 Material::GetVector(std::string_view property) const
{
	if (const Value* value = Find(property))
		return value->value;
	const ShaderProperty* known = _shader->FindProperty(property);
	return known != nullptr ? known->value : Vec4(0);
}

TexturePtr Material::GetTexture(std::string_view property) const
{
	const Value* value = Find(property);
	return value != nullptr ? value->texture : nullptr;
}

Vec2 Material::GetTextureOffset(std::string_view property) const
{
	const Value* value = Find(property);
	return value != nullptr ? Vec2(value->scaleOffset.z, value->scaleOffset.w) : Vec2(0);
}

Vec2 Material::GetTextureScale(std::string_view property) const
{
	const Value* value = Find(property);
	// An unset scale reads as 1 and an unset offset as 0, just as a freshly added value has them.
	return value != nullptr ? Vec2(value->scaleOffset.x, value->scaleOffset.y) : Vec2(1);
}

void Material::List(std::vector<std::string>& list, std::string_view name, bool listed)
{
	const auto place = std::find(list.begin(), list.end(), name);
	// Nothing to do if the name is already in the wanted state; this also keeps duplicates out of
	// the list and the version still.
	if (listed == (place != list.end()))
		return;
	if (listed)
		list.emplace_back(name);
	else
		list.erase(place);
	++_version;
}

void Material::SetKeyword(std::string_view keyword, bool on) { List(_keywords, keyword, on); }

bool Material::HasKeyword(std::string_view keyword) const
{
	return std::find(_keywords.begin(), _keywords.end(), keyword) != _keywords.end();
}

// The list holds the passes that are off, hence the negation: switching a pass on removes its
// name.
void Material::SetPass(std::string_view pass, bool on) { List(_passesOff, pass, !on); }

bool Material::HasPass(std::string_view pass) const
{
	// This pass also depends on a property: without _IsFrontHair at 0.5 or more it is off,
	// whatever the shader and the list say.
	if (pass == "HairShadowMask" && GetFloat("_IsFrontHair") < 0.5f)
		return false;
	const auto& passes = _shader->passes;
	return std::find(passes.begin(), passes.end(), pass) != passes.end() &&
		std::find(_passesOff.begin(), _passesOff.end(), pass) == _passesOff.end();
}

int Material::Queue() const
{
	if (_queue >= 0)
		return _queue;
	// A transparent surface is lifted to 3000 at least: a shader queue of 2000 becomes 3000, while
	// 3100 stays. A queue that was set skips this, even for a transparent surface.
	return HasKeyword("_SURFACE_TYPE_TRANSPARENT") || GetFloat("_SurfaceType") > 0.5f ? std::max(_shader->queue, 3000)
																					  : _shader->queue;
}

void Material::SetTag(std::string_view tag, std::string value)
{
	for (auto& [name, old] : _tags)
		if (name == tag)
		{
			old = std::move(value);
			return;
		}
	_tags.emplace_back(tag, std::move(value));
}

std::string Material::Tag(std::string_view tag) const
{
	for (const auto& [name, value] : _tags)
		if (name == tag)
			return value;
	return tag == "RenderType" ? _shader->renderType : std::string();
}
