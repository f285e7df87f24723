using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster takes health from a target and shares it with his friends.</summary>
[Shows(ActiveAbilityType.LifeSteal)]
public sealed class LifeStealVisuals : FlashingVisuals
{
    private const float SpeedOfDrained = 0.2f;

    protected override IEnumerator Show()
    {
        IBoardElementView[] drained = [.. HitTargets.Select(PlaceOf)];
        yield return Beam();
        // The target moves slowly at first and then returns to its normal speed.
        if (drained is [UnitView victim, ..] && !victim.IsNullOrDisposed() && !victim.IsDead())
        {
            if (!Caster.IsNullOrDisposed()) victim.LookAt(Caster);
            Utils.Effects.Fade.FadeInWithSpeed(victim, SpeedOfDrained, 1);
        }
        yield return Draw(drained);
        var own = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.HealInfo && step.EntityId != RootGroup.EntityId);
        if (own.Count > 0) yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(own);
        yield return Bless();
    }
}
