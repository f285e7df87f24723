using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins

/// <summary>They tear themselves off, and push away who stood there.</summary>
[Shows(ActiveAbilityType.ItItches)]
public sealed class ItItchesVisuals : StyledAbilityVisuals
{
    private const float PushTime = 0.3f;

    protected override IEnumerator Show()
    {
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(PushTime);
        // Whoever cannot give way is hurt, and so is whoever stands behind him.
        yield return Blow(Gesture.Lie);
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>A blow out of the ground, and somebody comes after it.</summary>
[Shows(ActiveAbilityType.MightFromBelow)]
public sealed class MightFromBelowVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Summon();
    }
}

/// <summary>Light flies where they will stand, and they grow out of it.</summary>
[Shows(ActiveAbilityType.ResurrectionOrb)]
public sealed class ResurrectionOrbVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        foreach (var arrival in GetGroupMessagesRecursively(GroupType.AddUnit))
            Utils.Effects.Particles.CreateAttractedParticles(AbilityArt.Sparks(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip), arrival);
        yield return Lay("glare");
        yield return Summon(Arrival.Growing);
    }
}

[Shows(ActiveAbilityType.ForwardSpotter)]
public sealed class ForwardSpotterVisuals : CallingOnFootVisuals;
[Shows(ActiveAbilityType.GetEmGrubbs)]
public sealed class GetEmGrubbsVisuals : CallingOnFootVisuals;
[Shows(ActiveAbilityType.ZibbTank)]
public sealed class ZibbTankVisuals : CallingOnFootVisuals;
[Shows(ActiveAbilityType.Incursion)]
public sealed class IncursionVisuals : CallingFromGroundVisuals;
[Shows(ActiveAbilityType.MasterOfTheTutelaries)]
public sealed class MasterOfTheTutelariesVisuals() : CallingVisuals(Arrival.OutOfCaster);
[Shows(ActiveAbilityType.ScarabHive)]
public sealed class ScarabHiveVisuals : CallingFromCasterVisuals;
[Shows(ActiveAbilityType.SendInTheNextWave)]
public sealed class SendInTheNextWaveVisuals : CallingOnFootVisuals;
