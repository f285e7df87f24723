/*
 * Shows abilities that help friends. Most classes only tie an ability type to BlessAbilityVisuals
 * or, with Move.Bless, to AddressingVisuals, and leave the course to them. Only the extra hits of
 * the infusion and the rites have steps of their own.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

// What helps friends

/// <summary>What was drunk strikes with the last blow.</summary>
[Shows(EffectType.FoulInfusion_ExtraHits)]
public sealed class FoulInfusionAttackEffectVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Holds the effect back until the target unit's own animation raises the event for its
    /// remaining hits.
    /// </summary>
    protected override IEnumerator WaitForAttack() => Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, AWeaponAttackAbilityVisualsBase.FIRE_REMAINING_EVENT, delay1Frame: true);
}

/// <summary>For the living and the dead.</summary>
[Shows(ActiveAbilityType.RitesOfRestoration)]
public sealed class RitesOfRestorationVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        // Bless has to end before Revive starts, because each is yielded in turn.
        yield return Bless();
        yield return Revive();
    }
}

[Shows(ActiveAbilityType.FoulInfusion)]
public sealed class FoulInfusionVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.InspiredToGreatness)]
public sealed class InspiredToGreatnessVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.MomentShackle)]
public sealed class MomentShackleVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.MyWillBeDone)]
public sealed class MyWillBeDoneVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.RevitalizingMalignancy)]
public sealed class RevitalizingMalignancyVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.ShroudPsalm)]
public sealed class ShroudPsalmVisuals() : AddressingVisuals(Move.Bless);
