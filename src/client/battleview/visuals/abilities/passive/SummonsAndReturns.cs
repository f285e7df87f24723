using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins, or gets up again

/// <summary>The ground itself rises against them.</summary>
[Shows(TriggeredAbilityType.DaUpheevin)]
public sealed class DaUpheevinVisuals : SummoningVisuals
{
    protected override IEnumerator Show()
    {
        var time = 0f;
        foreach (var place in HitTargets.Select(PlaceOf).Distinct()) time = ShowThing(place, Gesture.Spring);
        yield return Utils.Flow.Wait.WaitForSeconds(time);
        yield return Blow(Gesture.Lie);
        yield return base.Show();
    }
}
[Shows(TriggeredAbilityType.TwyrraOstelle)]
public sealed class TwyrraOstelleVisuals() : SummoningVisuals(Arrival.FromSky);

/// <summary>The wreck opens, and its crew comes out fighting.</summary>
[Shows(TriggeredAbilityType.UnbridledCarnage, TriggeredAbilityType.UnbridledCarnageReworked)]
public sealed class UnbridledCarnageVisuals() : SummoningVisuals(Arrival.FromCaster)
{
    protected override IEnumerator Show()
    {
        Crash(Caster);
        return base.Show();
    }
}

/// <summary>They charge in, strike, and are off again when their turn comes.</summary>
[Shows(TriggeredAbilityType.AggressiveOnslaught)]
public sealed class AggressiveOnslaughtVisuals() : SummoningVisuals(Arrival.OnFoot)
{
    private const float FlyingTime = 0.6f, Height = 6, RetreatScale = 1.2f;
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.RemoveUnit) != null;

    protected override IEnumerator Show()
    {
        yield return base.Show();
        var flying = 0;
        foreach (var step in GetStepMessages(StepType.RemoveUnit))
        {
            if (Utils.Board.Units.Get(step.EntityId) is not { IsDisposed: false } unit) continue;
            flying++;
            ShowAt(unit, "dust", 1.2f);
            unit.HideHealthAndArmorBar(1);
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveInArcCoroutine(
                unit, unit.Position, Utils.Actions.Move.GetFlyStartPositionTopBottom(unit), FlyingTime, Height, RetreatScale, onFinish: () => flying--));
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}

/// <summary>The decoys burst first, and a new one appears in the smoke.</summary>
[Shows(TriggeredAbilityType.DecoysAndMisdirection)]
public sealed class DecoysAndMisdirectionVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0)
        {
            var decoy = PlaceOf(HitTargets[0]);
            yield return Utils.Flow.Wait.WaitForSeconds(ShowThing("grenade", decoy, Gesture.Spring));
            ShowAt(decoy, "ring", 1.4f);
            yield return Smite();
        }
        yield return base.Show();
    }
}

/// <summary>It steps aside, something that only looks like it stays behind, and it fires at whoever fell for that.</summary>
[Shows(TriggeredAbilityType.HypersensoryAbilities)]
public sealed class HypersensoryAbilitiesVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return base.Show();
        yield return Salvo();
    }
}
