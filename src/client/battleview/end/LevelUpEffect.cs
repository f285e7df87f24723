using Art;
using Engine;

namespace KalnClient;

/// <summary>The effect for heroes who rise in level. A camera of its own draws it once into a small picture, which all portraits show.</summary>
public sealed class LevelUpEffect
{
    private const int Pixels = 256, Layer = 30;
    private const float Seconds = 1.2f;

    private readonly RenderTexture _levelUpEffectRenderTexture;
    private readonly SceneObject _stage;
    private SceneObject _effect = null!;

    /// <param name="name">The name of the picture.</param>
    public LevelUpEffect(EngineObject owner, string name)
    {
        _levelUpEffectRenderTexture = new(Pixels, Pixels, true) { Name = name };
        // The effect is placed far from every board, out of sight of cameras that draw all layers.
        _stage = new(name);
        _stage.Transform.SetParent((owner as Component)?.Transform, false);
        _stage.Transform.Position = new(0, -500, 0);
        var camera = new SceneObject("Camera");
        camera.Transform.SetParent(_stage.Transform, false);
        camera.Transform.LocalPosition = new(0, 0.9f, -7);
        LevelUpEffectRenderCamera = camera.Add<Camera>();
        (LevelUpEffectRenderCamera.Target, LevelUpEffectRenderCamera.Mask, LevelUpEffectRenderCamera.Background) = (_levelUpEffectRenderTexture, 1 << Layer, Color.Clear);
        (LevelUpEffectRenderCamera.FieldOfView, LevelUpEffectRenderCamera.Near, LevelUpEffectRenderCamera.Far) = (28, 0.5f, 20);
        LevelUpEffectsTimeline = Reveal.Timeline(_stage, Seconds);
        LevelUpEffectRenderCamera.Enabled = false;
    }

    public Camera LevelUpEffectRenderCamera { get; }
    public TimelinePlayer LevelUpEffectsTimeline { get; }
    public Texture Picture => _levelUpEffectRenderTexture;

    /// <summary>Resets the effect for a new result.</summary>
    public void Prepare()
    {
        _levelUpEffectRenderTexture.Create();
        LevelUpEffectsTimeline.EvaluateFirstFrameAndStop();
        LevelUpEffectRenderCamera.Enabled = false;
    }

    public void Play()
    {
        LevelUpEffectRenderCamera.Enabled = true;
        LevelUpEffectsTimeline.Play();
        EngineObject.Destroy(_effect);
        _effect = EffectArt.Get("column", Element.Holy, 1, Seconds);
        _effect.Transform.SetParent(_stage.Transform, false);
        foreach (var part in _effect.GetInChildren<Transform>(inactive: true)) part.SceneObject.Layer = Layer;
    }

    public void Release()
    {
        EngineObject.Destroy(_effect);
        LevelUpEffectRenderCamera.Enabled = false;
        _levelUpEffectRenderTexture.Release();
    }
}
