using System.Collections;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>One of several effects that belong together.</summary>
public abstract class AUiEffectsSequenceElement : Behaviour
{
    /// <summary>Ends with the effect.</summary>
    public abstract IEnumerator Play();
    public virtual void Stop() { }
}

/// <summary>Plays effects together, or one after the other.</summary>
public sealed class UiEffectsSequence : Behaviour
{
    [FromView] public List<AUiEffectsSequenceElement> UiEffectsSequenceElements = [];
    [FromView] public bool PlayInSequence;

    /// <summary>From the first one on.</summary>
    public void Play()
    {
        Stop();
        if (PlayInSequence) Run(OneAfterTheOther());
        else foreach (var element in UiEffectsSequenceElements) Run(element.Play());
    }

    public void Stop()
    {
        foreach (var element in UiEffectsSequenceElements) element.Stop();
        StopAll();
    }

    private IEnumerator OneAfterTheOther()
    {
        foreach (var element in UiEffectsSequenceElements) yield return element.Play();
    }
}

/// <summary>Lets particles burst from an element.</summary>
public sealed class UiEffectsParticles : AUiEffectsSequenceElement
{
    [FromView(Optional = true)] public SceneObject? ParticlesPrefab;
    [FromView(Optional = true)] public Transform? TargetTransform;

    /// <summary>Seconds.</summary>
    [FromView] public float Delay;

    public override IEnumerator Play()
    {
        if (ParticlesPrefab == null || TargetTransform == null) yield break;
        if (Delay > 0) yield return new WaitSeconds(Delay);
        // Outside of a canvas nobody would see them.
        var made = Clone(ParticlesPrefab, TargetTransform);
        (made.Transform.Position, made.Transform.Rotation) = (TargetTransform.Position, Quaternion.Identity);
        made.SetActive(true);
        if (made.Get<PoolableEffect>() == null) KalnViewLogger.Log($"UiEffectsParticles, effect {ParticlesPrefab} is not poolable!", KalnCore.LogTopic.UI, KalnCore.LogLevel.Info);
    }
}
