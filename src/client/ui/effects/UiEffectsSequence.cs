using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>One effect of a <see cref="UiEffectsSequence"/>.</summary>
public abstract class AUiEffectsSequenceElement : Behaviour
{
    /// <summary>Plays the effect. The routine ends when the effect does.</summary>
    public abstract IEnumerator Play();
    public virtual void Stop() { }
}

/// <summary>Plays several effects at the same time or one after the other.</summary>
public sealed class UiEffectsSequence : Behaviour
{
    public List<AUiEffectsSequenceElement> UiEffectsSequenceElements = [];
    public bool PlayInSequence;

    /// <summary>Plays the effects from the first one on.</summary>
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

/// <summary>Emits particles from an element.</summary>
public sealed class UiEffectsParticles : AUiEffectsSequenceElement
{
    public SceneObject? ParticlesPrefab;
    public Transform? TargetTransform;

    /// <summary>Seconds</summary>
    public float Delay;

    public override IEnumerator Play()
    {
        if (ParticlesPrefab == null || TargetTransform == null) yield break;
        if (Delay > 0) yield return new WaitSeconds(Delay);
        // The particles are put on the target, as they are only drawn within a canvas.
        var made = Clone(ParticlesPrefab, TargetTransform);
        (made.Transform.Position, made.Transform.Rotation) = (TargetTransform.Position, Quaternion.Identity);
        made.SetActive(true);
        if (made.Get<PoolableEffect>() == null) KalnViewLogger.Log($"UiEffectsParticles, effect {ParticlesPrefab} is not poolable!", KalnCore.LogTopic.UI, KalnCore.LogLevel.Info);
    }
}
