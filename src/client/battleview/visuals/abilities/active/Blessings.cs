using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends

public sealed class FoulInfusionVisuals() : StyledAbilityVisuals(Element.Toxic, "vial", Move.Bless);

/// <summary>What was drunk strikes with the last blow.</summary>
[Shows(EffectType.FoulInfusion_ExtraHits)]
public sealed class FoulInfusionAttackEffectVisuals() : StyledEffectVisuals(Element.Toxic, "vial")
{
    protected override IEnumerator WaitForAttack() => Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, AWeaponAttackAbilityVisualsBase.FIRE_REMAINING_EVENT, delay1Frame: true);
}

public sealed class InspiredToGreatnessVisuals() : StyledAbilityVisuals(Element.Holy, "laurel", Move.Bless);
public sealed class MomentShackleVisuals() : StyledAbilityVisuals(Element.Holy, "chain", Move.Bless);
public sealed class MyWillBeDoneVisuals() : StyledAbilityVisuals(Element.Holy, "eye", Move.Bless);
public sealed class RevitalizingMalignancyVisuals() : StyledAbilityVisuals(Element.Toxic, "tendril", Move.Bless);
public sealed class ShroudPsalmVisuals() : StyledAbilityVisuals(Element.Psychic, "book", Move.Bless);

/// <summary>For the living and the dead.</summary>
public sealed class RitesOfRestorationVisuals() : StyledAbilityVisuals(Element.Nature, "book")
{
    protected override IEnumerator Show()
    {
        yield return Bless();
        yield return Revive();
    }
}
