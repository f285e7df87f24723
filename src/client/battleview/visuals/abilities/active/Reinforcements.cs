using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins

public sealed class ForwardSpotterVisuals() : CallingVisuals(Element.Plasma, "banner", Arrival.OnFoot);
public sealed class GetEmGrubbsVisuals() : CallingVisuals(Element.Toxic, "bug", Arrival.OnFoot);
public sealed class ZibbTankVisuals() : CallingVisuals(Element.Steel, "gear", Arrival.OnFoot);
public sealed class IncursionVisuals() : CallingVisuals(Element.Energy, "spear");

/// <summary>They tear themselves off, and push away who stood there.</summary>
public sealed class ItItchesVisuals() : StyledAbilityVisuals(Element.Blood, "bug")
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

public sealed class MasterOfTheTutelariesVisuals() : CallingVisuals(Element.Steel, "shield", Arrival.FromCaster);

/// <summary>A blow out of the ground, and somebody comes after it.</summary>
public sealed class MightFromBelowVisuals() : StyledAbilityVisuals(Element.Psychic, "spike")
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Summon();
    }
}

/// <summary>Light flies where they will stand, and they grow out of it.</summary>
public sealed class ResurrectionOrbVisuals() : StyledAbilityVisuals(Element.Energy, "sun")
{
    protected override IEnumerator Show()
    {
        foreach (var arrival in GetGroupMessagesRecursively(GroupType.AddUnit))
            Utils.Effects.Particles.CreateAttractedParticles(AbilityArt.Sparks(Element), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip), arrival);
        yield return Lay("glare");
        yield return Summon(Arrival.Growing);
    }
}

public sealed class ScarabHiveVisuals() : CallingVisuals(Element.Energy, "bug", Arrival.FromCaster);
public sealed class SendInTheNextWaveVisuals() : CallingVisuals(Element.Blood, "banner", Arrival.OnFoot);
