using System.Diagnostics.CodeAnalysis;
using Engine;

namespace KalnClient;

/// <summary>Somebody who stands on a menu's stage, with all who belong to him.</summary>
public sealed class UnitMid : Behaviour
{
    private static readonly int _alpha = Shader.Id("_Alpha");

    /// <summary>Steps out of light.</summary>
    public void FadeIn(float time) => Kindling.Kindle(SceneObject, time);

    /// <summary>A figure stays until its stage has gone, and is never seen to fade.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "All effects are told alike.")]
    public void FadeOut(float time) { }

    /// <summary>Others who are made of the same materials stay as they are.</summary>
    public void SetOpacity(float opacity)
    {
        foreach (var renderer in GetInChildren<Renderer>()) renderer.Block[_alpha] = opacity;
    }

    public void PlayCheer()
    {
        foreach (var animator in GetInChildren<Animator>()) animator.Play("Cheer");
    }

    public void PlaySound(SoundEvent? soundEvent) => EffectsPlayer.PlaySoundEvent(soundEvent);
}
