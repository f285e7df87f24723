using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Fades a model in and out.</summary>
public class MeshAlphaAnimation : Behaviour
{
    private static readonly int _alphaId = Shader.Id("_Alpha"), _colorId = Shader.Id("_Color"), _tintId = Shader.Id("_TintColor"), _writeZId = Shader.Id("_Write_Z"),
        _stencilId = Shader.Id("_StencilOp");

    public List<SkinnedMeshRenderer> SkinnedRenderers = [];
    public List<Renderer> MeshRenderers = [];

    /// <summary>1 if the model is fully visible.</summary>
    public float AlphaAmount = 1;

    /// <summary>The alpha at the end of a fade-in.</summary>
    public float InitAlpha = 1;

    /// <summary>Whether a nearly transparent model no longer hides the objects behind it.</summary>
    public bool ControlWriteZ = true;
    public float ZThreshold = 0.5f;

    /// <summary>Whether the model fades at its start, and is switched off afterwards.</summary>
    public bool FadeInOnStart, FadeOutOnStart;
    public float FadeOnStartTime = 0.3f, FadeOnStartDelay;

    /// <summary>The share of the alpha that is left while a unit behind the model has to be seen.</summary>
    public float Share = 1;
    private float _lastAlpha = 1;
    private Tween? _fade;

    public void InitWithRenderers(IEnumerable<Renderer> renderers) => (MeshRenderers, SkinnedRenderers) = ([.. renderers], []);
    public bool HasRenderer(Renderer renderer) => MeshRenderers.Contains(renderer) || renderer is SkinnedMeshRenderer skinned && SkinnedRenderers.Contains(skinned);

    public void SetAlphaAmount(float alphaAmount)
    {
        AlphaAmount = alphaAmount;
        UpdateMaterials();
    }

    /// <summary>Sets the alpha of the materials if it has changed.</summary>
    public void UpdateMaterials()
    {
        if (AlphaAmount * Share == _lastAlpha) return;
        _lastAlpha = AlphaAmount * Share;
        foreach (var renderer in MeshRenderers) Apply(renderer);
        foreach (var renderer in SkinnedRenderers) Apply(renderer);
    }

    public void FadeIn(float time, Action? callback = null)
    {
        _fade?.Destroy();
        SetAlphaAmount(0);
        Fade(InitAlpha, time, callback);
    }

    public void FadeOut(float time, Action? callback = null)
    {
        _fade?.Destroy();
        Fade(0, time, callback);
    }

    /// <summary>Switches the objects of the mesh renderers on or off; skinned ones stay as they are.</summary>
    public void ActivateRenderers(bool activate = true)
    {
        foreach (var renderer in MeshRenderers)
            if (renderer != null) renderer.SceneObject.SetActive(activate);
    }

    public void DeactivateRenderers() => ActivateRenderers(false);
    public void Dispose() => _fade?.Destroy();

    protected override void OnStarted()
    {
        if (FadeInOnStart || FadeOutOnStart) Run(FadeOnStart());
    }

    protected override void OnLateFrame() => UpdateMaterials();

    private IEnumerator FadeOnStart()
    {
        if (FadeOnStartDelay > 0) yield return new WaitSeconds(FadeOnStartDelay);
        if (FadeInOnStart) FadeIn(FadeOnStartTime, () => SceneObject.SetActive(false));
        else FadeOut(FadeOnStartTime, () => SceneObject.SetActive(false));
    }

    private void Fade(float to, float time, Action? callback) => _fade = Tween.To(this, () => AlphaAmount, alpha => AlphaAmount = alpha, to, time).OnDone(() =>
    {
        SetAlphaAmount(to);
        callback?.Invoke();
    });

    private void Apply(Renderer renderer)
    {
        if (renderer == null || renderer.SharedMaterial is not { } material) return;
        if (material.Has(_alphaId)) renderer.Block[_alphaId] = _lastAlpha;
        else if (material.Has(_colorId)) renderer.Block[_colorId] = material.Get<Color>(_colorId).WithAlpha(_lastAlpha);
        else if (material.Has(_tintId)) renderer.Block[_tintId] = material.Get<Color>(_tintId).WithAlpha(_lastAlpha);
        if (ControlWriteZ && material.Has(_writeZId)) (renderer.Block[_writeZId], renderer.Block[_stencilId]) = _lastAlpha >= ZThreshold ? (1, 2) : (0, 0);
    }
}
