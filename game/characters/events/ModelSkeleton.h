/// The bones and renderers of a character model: lookup by name, head look-at, stop-rotation bones and root motion. The
/// lowest layer of AniEvent.
#pragma once

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"

#include <map>

class HeadLookAt;

class ModelSkeleton : public Component
{
public:
	/// Ignores case; null if there is no such bone.
	Object* GetBoneByName(std::string_view name) const;
	/// The battle anchors' names, then the bones' in lower case.
	const std::vector<std::string>& listBoneName() const { return _boneNames; }
	/// Empty for an index out of range.
	std::string GetBoneName(int index) const;
	Object* GetBone(int index) const { return GetBoneByName(GetBoneName(index)); }
	/// 0 for an unknown name.
	int GetBoneIndex(std::string_view name) const;
	/// Destroys the bone of that name and lets the other object stand for it.
	void ChangeBone(std::string_view name, Object& newBone);
	Object* root() const { return _root.Get(); }

	const std::vector<Ref<SkinnedRenderer>>& listSkinnedMesh() const { return _skinnedMeshes; }
	const std::vector<Ref<MeshRenderer>>& listMesh() const { return _meshes; }
	SkinnedRenderer* faceSkinnedMesh() const { return _face.Get(); }
	/// The blush, hidden until somebody shows it.
	Object* shyFaceMeshObj() const { return _shyFace.Get(); }
	void ShowAttachedParticle(bool show) const;

	/// Fills the two fields below.
	void SetNeckBone();
	Ref<Object> kNeckBoneTr;
	Ref<Object> kNeckRootTr;

	/// Turns the head towards the target on top of the animation. Models without a head bone ignore it.
	void SetLookAtIK(bool enable, Object* target);
	/// Bones named "bone_stop_rot" yaw towards the target; null gives them back to the animation.
	void SetBoneStopLookAtTarget(Object* target);
	bool IsStopRot() const;

	/// Until it ends, the root bone's animated travel moves the model's parent.
	void StartRootMotion();
	void EndRootMotion();
	/// The root bone back to its rest pose.
	void Reset();
	bool useRootMotion = true;

protected:
	/// `skeleton` is the object whose children are the model's nodes.
	void BindSkeleton(Object& skeleton);
	void ScanSkeleton();
	void ShowRenderers(bool show) const;
	void OnLateFrame() override;

private:
	void AddRenderer(Drawable& renderer);
	void AddBone(Object& bone);

	Ref<Object> _skeleton;
	Ref<Object> _root;
	Quat _originalRootRot;
	Vec3 _rootOffset{ 0 }; // where the animation had the root in the last frame
	bool _isRootMotionOn = false;
	std::map<std::string, Ref<Object>, std::less<>> _bones;
	std::vector<std::string> _boneNames;
	std::vector<Ref<Object>> _stopRotBones;
	Ref<Object> _lookAtTarget;
	std::vector<Ref<SkinnedRenderer>> _skinnedMeshes;
	std::vector<Ref<MeshRenderer>> _meshes;
	Ref<SkinnedRenderer> _face;
	Ref<Object> _shyFace;
	std::vector<Ref<Object>> _attachedParticles;
};
