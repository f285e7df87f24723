using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins, or gets up again

public sealed class AmbushVisuals() : SummoningVisuals(Element.Nature, "sword");
public sealed class BarbedOvipositorVisuals() : SummoningVisuals(Element.Toxic, "egg", Arrival.Growing);
[Shows(TriggeredAbilityType.CallGnawerSwarms_Spawn, TriggeredAbilityType.CallGnawerSwarms_Spawn2, TriggeredAbilityType.CallGnawerSwarms_Spawn3)]
public sealed class CallGnawerSwarms_SpawnVisuals() : SummoningVisuals(Element.Toxic, "jaw");
public sealed class CallInReinforcementsVisuals() : SummoningVisuals(Element.Plasma, "horn", Arrival.OnFoot);
public sealed class ControlEdictVisuals() : SummoningVisuals(Element.Energy, "crown", Arrival.OnFoot);
public sealed class CosmicHorrorVisuals() : SummoningVisuals(Element.Psychic, "tendril", Arrival.Growing);
public sealed class CursedOfTheWalkingRotVisuals() : SummoningVisuals(Element.Toxic, "skull");
/// <summary>The ground itself rises against them.</summary>
public sealed class DaUpheevinVisuals() : SummoningVisuals(Element.Nature, "rock")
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
public sealed class DovozHoundVisuals() : SummoningVisuals(Element.Blood, "jaw", Arrival.OnFoot);
public sealed class HostOfPlaguesVisuals() : SummoningVisuals(Element.Toxic, "bug");
public sealed class IllusionsOfZavrithVisuals() : SummoningVisuals(Element.Psychic, "mask", Arrival.Growing);
public sealed class MasterOfTheTutelaries_SummonVisuals() : SummoningVisuals(Element.Steel, "shield", Arrival.FromCaster);
public sealed class OiWatchItVisuals() : SummoningVisuals(Element.Nature, "bug", Arrival.FromCaster);
public sealed class PileInVisuals() : SummoningVisuals(Element.Nature, "horn", Arrival.OnFoot);
public sealed class PossessionVisuals() : SummoningVisuals(Element.Psychic, "skull", Arrival.Growing);
public sealed class ReinforcementsVisuals() : SummoningVisuals(Element.Psychic, "banner");
public sealed class ScreamerInvocationVisuals() : SummoningVisuals(Element.Psychic, "horn", Arrival.FromCaster);
public sealed class SplitVisuals() : SummoningVisuals(Element.Blood, "claw", Arrival.Growing);
public sealed class SpiritualLeaderVisuals() : SummoningVisuals(Element.Holy, "book");
public sealed class SwornProtectorVisuals() : SummoningVisuals(Element.Plasma, "shield", Arrival.OnFoot);
public sealed class SynapticLinchpinVisuals() : SummoningVisuals(Element.Toxic, "tendril", Arrival.OnFoot);
public sealed class TheWrathfulDeadVisuals() : SummoningVisuals(Element.Fire, "skull");
public sealed class TwyrraOstelleVisuals() : SummoningVisuals(Element.Plasma, "wings", Arrival.FromSky);
public sealed class VuzarAzevEzaduZadirEraRurezVisuals() : SummoningVisuals(Element.Fire, "book");

/// <summary>The wreck opens, and its crew comes out fighting.</summary>
[Shows(TriggeredAbilityType.UnbridledCarnageReworked)]
public sealed class UnbridledCarnageVisuals() : SummoningVisuals(Element.Fire, "wreck", Arrival.FromCaster)
{
    protected override IEnumerator Show()
    {
        Crash(Caster);
        return base.Show();
    }
}

/// <summary>They charge in, strike, and are off again when their turn comes.</summary>
public sealed class AggressiveOnslaughtVisuals() : SummoningVisuals(Element.Fire, "dagger", Arrival.OnFoot)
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
public sealed class DecoysAndMisdirectionVisuals() : SummoningVisuals(Element.Plasma, "mask", Arrival.Growing)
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
public sealed class HypersensoryAbilitiesVisuals() : SummoningVisuals(Element.Energy, "eye", Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return base.Show();
        yield return Salvo();
    }
}

[Shows(EffectType.Medivark_Revive)]
public sealed class MedivarkReviveVisuals() : RevivingVisuals(Element.Nature, "cross");
[Shows(EffectType.TaintedMedivark_Revive)]
public sealed class TaintedMedivarkVisuals() : RevivingVisuals(Element.Toxic, "cross");
[Shows(EffectType.TimeFlux_Revive)]
public sealed class TimeFluxResurrectVisuals() : RevivingVisuals(Element.Plasma, "twister");
[Shows(EffectType.EchoesFromTheVoid_Revive)]
public sealed class EchoesFromTheVoidVisuals() : RevivingVisuals(Element.Psychic, "star");
public sealed class RebuildingProtocolsVisuals() : RevivingVisuals(Element.Energy, "gear");
public sealed class SynapticImperativeVisuals() : RevivingVisuals(Element.Psychic, "eye");
