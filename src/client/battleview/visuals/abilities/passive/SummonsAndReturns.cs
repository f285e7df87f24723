/*
 * Visuals for abilities that bring units to the board or raise fallen ones. Many of the classes
 * just choose a base class or pass an Arrival to it, and the inherited Show does the work. Those
 * with a Show of their own put effects around base.Show(), or run the arrivals themselves. A
 * yielded routine holds back the next step until it has ended; one handed to StartManagedCoroutine
 * runs alongside, and where Show has to know when such routines are done, it waits on a counter.
 */
using System.Collections;
using Art;
using Engine.Views;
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
        // Two targets on one place get a single thing, thanks to Distinct. The things start
        // together, and the wait below uses the time returned for the last of them; without
        // targets it stays 0.
        foreach (var place in HitTargets.Select(PlaceOf).Distinct()) time = ShowThing(place, Gesture.Spring);
        yield return Utils.Flow.Wait.WaitForSeconds(time);
        yield return Blow(Gesture.Lie);
        yield return base.Show();
    }
}
/// <summary>
/// Nothing but the arrival differs from the base class, so Show is the inherited one.
/// </summary>
[Shows(TriggeredAbilityType.TwyrraOstelle)]
public sealed class TwyrraOstelleVisuals() : SummoningVisuals(Arrival.FromSky);

/// <summary>A ship passes over the wreck. Each of its rockets brings somebody, from right to left.</summary>
[Shows(TriggeredAbilityType.UnbridledCarnage, TriggeredAbilityType.UnbridledCarnageReworked)]
public sealed class UnbridledCarnageVisuals : StyledPassiveVisuals
{
    private const float RocketStaggerDelay = 0.2f, TimeBetweenRocketAndImpact = 0.5f;
    private int _flyingRockets;

    protected override IEnumerator Show()
    {
        // Groups that were executed before are left out, so no unit is brought twice. Columns 5, 2
        // and 7 come out as 7, 5, 2; a group without a spawn tile has a null column and sorts
        // last. ToList fixes the choice before Bring starts to execute groups.
        var arrivals = RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Where(group => !group.WasExecuted && IsOwn(group))
            .Select(group => (Group: group, Tile: Utils.Board.Tiles.GetSpawnTile(group))).OrderByDescending(it => it.Tile?.VisualPosition.Column).ToList();
        if (arrivals.Count == 0) yield break;
        Crash(Caster);
        // The ship is sent over the tile with the highest column, where the first rocket comes
        // down. Its pass is not waited for, so the rockets start meanwhile.
        if (arrivals[0].Tile is { } first) Utils.Flow.Wait.StartManagedCoroutine(PassOver(first.Position, "ship"));
        _flyingRockets = 0;
        foreach (var (group, tile) in arrivals)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Bring(group, tile));
            yield return Utils.Flow.Wait.WaitForSeconds(RocketStaggerDelay);
        }
        // The stagger is shorter than the fall, so rockets overlap: three of them start at 0, 0.2
        // and 0.4 s and hit at 0.5, 0.7 and 0.9 s, but the loop is over at 0.6 s. Without this
        // wait Show would end before the last units are brought.
        yield return Utils.Flow.Wait.WaitWhile(() => _flyingRockets > 0);
    }

    /// <summary>
    /// Takes one rocket from launch to impact. The counter goes down after the group has been
    /// handed over for execution, so Show can't finish before that. The execution itself is not
    /// yielded, so its length is not part of the wait.
    /// </summary>
    private IEnumerator Bring(GroupMessage group, TileView? tile)
    {
        _flyingRockets++;
        ShowThing("rocket", tile, Gesture.Fall);
        yield return Utils.Flow.Wait.WaitForSeconds(TimeBetweenRocketAndImpact);
        Crash(tile);
        Utils.Flow.Execute.ExecuteMessage(group);
        _flyingRockets--;
    }
}

/// <summary>They charge in, strike, and are off again when their turn comes.</summary>
[Shows(TriggeredAbilityType.AggressiveOnslaught)]
public sealed class AggressiveOnslaughtVisuals() : SummoningVisuals(Arrival.OnFoot)
{
    private const float FlyingTime = 0.6f, Height = 6, RetreatScale = 1.2f;
    /// <summary>
    /// Depends on the retreat alone: a RemoveUnit step makes this true even if nobody arrives in
    /// the same message.
    /// </summary>
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.RemoveUnit) != null;

    protected override IEnumerator Show()
    {
        yield return base.Show();
        var flying = 0;
        foreach (var step in GetStepMessages(StepType.RemoveUnit))
        {
            // A unit that is missing or disposed is passed over before the counter goes up;
            // counted, it would never finish an arc, and the wait below would not end.
            if (Utils.Board.Units.Get(step.EntityId) is not { IsDisposed: false } unit) continue;
            flying++;
            ShowAt(unit, "dust", 1.2f);
            unit.HideHealthAndArmorBar(1);
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveInArcCoroutine(
                unit, unit.Position, Utils.Actions.Move.GetFlyStartPositionTopBottom(unit), FlyingTime, Height, RetreatScale, onFinish: () => flying--));
        }
        // The arcs run side by side, so this lasts as long as the slowest of them. With no unit to
        // move the counter is 0 and the wait is over at once.
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}

/// <summary>The decoys burst first, and a new one appears in the smoke.</summary>
[Shows(TriggeredAbilityType.DecoysAndMisdirection)]
public sealed class DecoysAndMisdirectionVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        // The first target is read by index below, so the list must not be empty. Without a hit
        // decoy just the arrival is played.
        if (HitTargets.Count > 0)
        {
            var decoy = PlaceOf(HitTargets[0]);
            // ShowThing returns the time to wait, so the ring and the strike follow the grenade
            // instead of covering it.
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
        // Each part is waited for, so the salvo begins after both the teleport and the arrival are
        // over.
        yield return Teleport();
        yield return base.Show();
        yield return Salvo();
    }
}

[Shows(TriggeredAbilityType.Ambush)]
public sealed class AmbushVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.BarbedOvipositor)]
public sealed class BarbedOvipositorVisuals : SummoningGrowingVisuals;
[Shows(TriggeredAbilityType.CallGnawerSwarms_Spawn, TriggeredAbilityType.CallGnawerSwarms_Spawn2, TriggeredAbilityType.CallGnawerSwarms_Spawn3)]
public sealed class CallGnawerSwarms_SpawnVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.CallInReinforcements)]
public sealed class CallInReinforcementsVisuals : SummoningOnFootVisuals;
[Shows(TriggeredAbilityType.ControlEdict)]
public sealed class ControlEdictVisuals() : SummoningVisuals(Arrival.OnFoot, acts: true);
[Shows(TriggeredAbilityType.CosmicHorror)]
public sealed class CosmicHorrorVisuals : SummoningGrowingVisuals;
[Shows(TriggeredAbilityType.CursedOfTheWalkingRot)]
public sealed class CursedOfTheWalkingRotVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.VuzarAzevEzaduZadirEraRurez)]
public sealed class VuzarAzevEzaduZadirEraRurezVisuals : SummoningFromGroundVisuals;
/// <summary>
/// Listed under an effect type and an ability type, so the same revival is shown for both.
/// </summary>
[Shows(EffectType.EchoesFromTheVoid_Revive), Shows(TriggeredAbilityType.EchoesFromTheVoid)]
public sealed class EchoesFromTheVoidVisuals : RevivingVisuals;
[Shows(TriggeredAbilityType.HostOfPlagues)]
public sealed class HostOfPlaguesVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.IllusionsOfZavrith)]
public sealed class IllusionsOfZavrithVisuals() : SummoningVisuals(Arrival.Growing, acts: true);
[Shows(TriggeredAbilityType.MasterOfTheTutelaries_Summon)]
public sealed class MasterOfTheTutelaries_SummonVisuals() : SummoningVisuals(Arrival.OutOfCaster, acts: true);
[Shows(EffectType.Medivark_Revive)]
public sealed class MedivarkReviveVisuals() : RevivingVisuals(acts: true);

/// <summary>They are thrown to where they will stand.</summary>
[Shows(TriggeredAbilityType.OiWatchIt)]
public sealed class OiWatchItVisuals() : SummoningVisuals(Arrival.Thrown);
[Shows(TriggeredAbilityType.DovozHound)]
public sealed class DovozHoundVisuals : SummoningOnFootVisuals;
[Shows(TriggeredAbilityType.PileIn)]
public sealed class PileInVisuals() : SummoningVisuals(Arrival.OnFoot, acts: true);
[Shows(TriggeredAbilityType.Possession)]
public sealed class PossessionVisuals() : SummoningVisuals(Arrival.Growing, acts: true);
[Shows(TriggeredAbilityType.RebuildingProtocols)]
public sealed class RebuildingProtocolsVisuals : RevivingVisuals;
[Shows(TriggeredAbilityType.Reinforcements)]
public sealed class ReinforcementsVisuals : SummoningFromGroundVisuals;
[Shows(TriggeredAbilityType.ScreamerInvocation)]
public sealed class ScreamerInvocationVisuals() : SummoningVisuals(Arrival.FromCaster, acts: true);

/// <summary>The decoy is just there; whoever believes in it comes on foot.</summary>
[Shows(TriggeredAbilityType.SpiritualLeader)]
public sealed class SpiritualLeaderVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        // The decoy has a group of its own, which is passed to Summon explicitly and finished
        // before the others set out. If there is no such group, the step is skipped.
        if (GetGroupMessage(GroupType.SpiritualLeader_SummonDecoy) is { } decoy) yield return Summon(Arrival.Growing, decoy);
        yield return Summon(Arrival.OnFoot);
    }
}

[Shows(TriggeredAbilityType.Split)]
public sealed class SplitVisuals : SummoningGrowingVisuals;
[Shows(TriggeredAbilityType.SwornProtector)]
public sealed class SwornProtectorVisuals : SummoningOnFootVisuals;
[Shows(TriggeredAbilityType.SynapticImperative)]
public sealed class SynapticImperativeVisuals() : RevivingVisuals(acts: true);
[Shows(TriggeredAbilityType.SynapticLinchpin)]
public sealed class SynapticLinchpinVisuals() : SummoningVisuals(Arrival.OnFoot, acts: true);
[Shows(EffectType.TaintedMedivark_Revive), Shows(TriggeredAbilityType.TaintedMedivark)]
public sealed class TaintedMedivarkVisuals() : RevivingVisuals(acts: true);
[Shows(TriggeredAbilityType.TheWrathfulDead)]
public sealed class TheWrathfulDeadVisuals() : SummoningVisuals(Arrival.FromGround, acts: true);

/// <summary>He fades where he fell, and looks back there from where time has put him.</summary>
[Shows(EffectType.TimeFlux_Revive)]
public sealed class TimeFluxResurrectVisuals : RevivingVisuals
{
    /// <summary>
    /// The fade time serves for both directions. With these values the unit is gone for 0.6 s
    /// before the revival is executed: 0.4 s of fading and 0.2 s of rest.
    /// </summary>
    [FromView] public float fadeOutTime = 0.4f, extraDelay = 0.2f;

    protected override IEnumerator Show()
    {
        // If the group was already executed or the unit can't be found, the whole passage is
        // skipped and the inherited Show plays alone.
        if (GetGroupMessage(GroupType.ReviveUnit) is { WasExecuted: false } group && Utils.Board.Units.Get(group) is { IsDisposed: false } unit)
        {
            var fell = unit.Position;
            ShowAt(unit, "warp");
            unit.GetFadeEffect()?.FadeOut(fadeOutTime);
            yield return Utils.Flow.Wait.WaitForSeconds(fadeOutTime + extraDelay);
            // Waited for, because the position and the disposed state read below are those after
            // the revival.
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(group);
            if (unit.IsDisposed) yield break;
            unit.PlayFadeIn(fadeTime: fadeOutTime);
            ShowAt(unit, "warp");
            // A unit that came back where it fell has no direction to look in, so distances up to
            // 0.2 leave its facing alone.
            if (Vector3.Distance(fell, unit.Position) > 0.2f) Utils.Actions.Rotate.LookAt(unit, fell);
        }
        yield return base.Show();
    }
}
