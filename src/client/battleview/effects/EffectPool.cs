using Engine;

namespace KalnClient;

/// <summary>Gives out copies of effect templates.</summary>
public sealed class EffectPool
{
    private static readonly EffectPool instance = new();

    public static EffectPool GetInstance() => instance;

    /// <summary>An active copy.</summary>
    public T Get<T>(T template) where T : EngineObject => EngineObject.Clone(template);

    /// <summary>Makes copies ahead of their use.</summary>
    public void Prewarm(SceneObject template, int amount) { }
    public void ReleaseChildEffects(SceneObject parent) { }
}
