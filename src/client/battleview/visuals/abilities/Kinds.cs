#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What many passive abilities have in common. Most of them are one line then: their element, their thing, and how.

/// <summary>Others join.</summary>
public abstract class SummoningVisuals(Element own, string thing, Arrival way = Arrival.FromGround) : StyledPassiveVisuals(own, thing)
{
    protected override IEnumerator Show() => Summon(way);
}

/// <summary>The fallen get up.</summary>
public abstract class RevivingVisuals(Element own, string thing) : StyledPassiveVisuals(own, thing)
{
    protected override IEnumerator Show() => Revive();
}

/// <summary>It bursts, mostly as it dies.</summary>
public abstract class BurstingVisuals(Element own, string thing) : StyledPassiveVisuals(own, thing)
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(Caster, Gesture.Spring));
        yield return Wave(Caster);
    }
}

/// <summary>Somebody takes a blow that was meant for another.</summary>
public abstract class DivertingVisuals(Element own, string thing) : StyledPassiveVisuals(own, thing)
{
    protected override IEnumerator Show() => Divert();
}

/// <summary>The caster strikes by himself: he turns, and all waits until his clip lets go.</summary>
public abstract class AnsweringVisuals(Element own, string thing) : StyledPassiveVisuals(own, thing)
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);
    protected override void Animate() => Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();

    protected override IEnumerator MakeReady()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        yield return LetGo();
    }
}

/// <summary>Light goes to all whom it helps.</summary>
public abstract class BlessingVisuals(Element own, string thing) : StyledPassiveVisuals(own, thing)
{
    protected override IEnumerator Show() => Bless();
}
