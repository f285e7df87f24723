using Engine;

namespace KalnClient;

/// <summary>Somebody who stands on a menu's stage, with all who belong to him.</summary>
public sealed class UnitMid : Behaviour
{
    /// <summary>Steps out of light.</summary>
    public void FadeIn(float time) => Kindling.Kindle(SceneObject, time);

    public void PlayCheer()
    {
        foreach (var animator in GetInChildren<Animator>()) animator.Play("Cheer");
    }

    public void PlaySound(SoundEvent? soundEvent) => SoundPlayer.Instance?.PlaySfx(soundEvent);
}
