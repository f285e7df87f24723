using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit shoots again after a kill. It doesn't repeat its preparation for each shot.</summary>
[Shows(ActiveAbilityType.RapidShot)]
public sealed class RapidShotVisuals : StyledAbilityVisuals
{
    private const int Arrows = 3;
    private const float Pause = 0.08f;

    private bool ShootsOn
    {
        get
        {
            for (IMessage? at = RootGroup.Parent; at != null; at = at.Parent)
                if (at.Group is { Type: GroupType.Ability_Power, Source: nameof(ActiveAbilityType.RapidShot) }) return true;
            return false;
        }
    }

    protected override void Announce()
    {
        if (!ShootsOn) base.Announce();
    }

    protected override IEnumerator ExecuteInternal() => ShootsOn ? ShootAgain() : base.ExecuteInternal();

    private IEnumerator ShootAgain()
    {
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(SoundName, Element));
        yield return Show();
    }

    /// <summary>Fires several arrows at the same target, of which the last one hits.</summary>
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Spray(PlaceOf(HitTargets[0]), Arrows - 1, Pause);
        yield return Salvo();
    }
}
