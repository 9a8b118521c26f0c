/// The materials of a character model: dimming, fading, tinting and the hit flash, and the backups that undo them. The
/// middle layer of AniEvent. The materials are the model's own instances, weapons included.
#pragma once

#include "game/characters/events/ModelSkeleton.h"

#include <functional>

/// "_SurfaceType" is called "_Surface" on lit shaders; every other name is as it is.
std::string_view PropertyNameFor(const Material& material, std::string_view property);

class ModelMaterials : public ModelSkeleton
{
public:
	/// Scans bones, renderers and materials anew, and takes the backups from the materials as they are now.
	void GetBones();

	const std::vector<MaterialPtr>& ListMtrl() const { return _materials; }
	const std::vector<MaterialPtr>& ListFaceMtrl() const { return _faceMaterials; }
	void AddMtrl(const MaterialPtr& material, bool backup = true);
	void RemoveMtrl(const MaterialPtr& material);
	/// By its name without " (Instance)"; null if there is none.
	MaterialPtr GetMaterialByName(std::string_view name) const;

	// Backups

	/// Rim and switches always, colours on request.
	void BackupOriginalShaderProperties(bool backupOriginalColor);
	/// Everything that has a backup.
	void RestoreOriginalColor();
	void RestoreOriginalShader() const;

	// Relative to the backups

	void SetOriginalAlphaRatio(float ratio) const;
	void MultiplyShaderColor(std::string_view property, float factor) const;
	void MultiPlyShaderAlpha(std::string_view property, float factor) const;

	// On every material that has the property

	void SetShaderColor(std::string_view property, const Color& color) const;
	void SetShaderColor(std::string_view property, const Color& color, int materialIndex) const;
	/// White for a bad index or property.
	Color GetShaderColor(std::string_view property, int materialIndex) const;
	void SetShaderAlpha(std::string_view property, float alpha) const;
	void SetShaderFloat(std::string_view property, float value) const;
	void SetOffSpecularHighlights() const;
	void SetOffMatCapEnable() const;
	void SetShadow1StepValue() const;
	void SetRimColor(const Color& color) const { SetShaderColor("_RimColor", color); }
	void SetEmission(float value) const;
	/// The base colour times the ratio, and nothing that shines. RestoreOriginalColor undoes it.
	void Dim(float ratio) const;
	/// The neutral rim and ramp that a flash returns to.
	void SetRim() const;

	/// Switches to alpha blending for a story fade, and back.
	void SetMaterialFadeSettings();
	void BackUpMaterialFadeSettings();

	/// Floods the rim with the colour for `duration` seconds of animation time, and makes the face wince.
	void SetFlash(const Color& color, float min, float max, float duration, std::function<void()> ended = {});
	/// Ends the look of a flash.
	void SetOriginalShaderColor() const;

	/// The controller's speed.
	virtual float aniSpeed() const = 0;

protected:
	void OnDeactivated() override;

private:
	/// One property's values by material. Only materials that have the property are listed.
	struct Backup
	{
		std::vector<std::pair<MaterialPtr, Vec4>> values;
	};
	struct FadeSettings
	{
		int srcBlend;
		int dstBlend;
		int renderQueue;
		std::string renderTypeTag;
		float outline;
	};

	void Restore(std::string_view property) const;
	/// Material i takes backup i times the factor, as far as the backup reaches.
	void Multiply(std::string_view property, const std::function<Vec4(const MaterialPtr&)>& factor) const;
	void SetRamp(float threshold) const;
	Task Flash(float duration, std::function<void()> ended);

	std::vector<MaterialPtr> _materials;
	std::vector<MaterialPtr> _faceMaterials;
	std::map<MaterialPtr, std::string> _originalShaders;
	std::map<std::string_view, Backup> _backups;
	std::map<MaterialPtr, FadeSettings> _fadeBackups;
	TaskHandle _flash;
};
