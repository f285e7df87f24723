using System.Diagnostics.CodeAnalysis;
using Engine;

namespace KalnClient;

/// <summary>A unit on the stage of a page, with all members of its squad.</summary>
public sealed class UnitMid : Behaviour
{
    private static readonly int _alpha = Shader.Id("_Alpha");

    /// <summary>Lets the unit appear out of light.</summary>
    public void FadeIn(float time) => Kindling.Kindle(SceneObject, time);

    /// <summary>Does nothing: the unit stays until its stage is removed, and never fades.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "All effects are told alike.")]
    public void FadeOut(float time) { }

    /// <summary>Sets how visible the unit is. Other units with the same materials stay as they are.</summary>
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
