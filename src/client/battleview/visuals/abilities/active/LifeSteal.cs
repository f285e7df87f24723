using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>What it takes from one, it shares with its own.</summary>
[Shows(ActiveAbilityType.LifeSteal)]
public sealed class LifeStealVisuals : FlashingVisuals
{
    private const float SpeedOfDrained = 0.2f;

    protected override IEnumerator Show()
    {
        IBoardElementView[] drained = [.. HitTargets.Select(PlaceOf)];
        yield return Beam();
        // Whoever is drained moves like in a dream, until he has got over it.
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
