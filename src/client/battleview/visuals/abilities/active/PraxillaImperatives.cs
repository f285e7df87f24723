/*
 * Picks one of two looks from the battle messages. IsConqueror decides, Stance turns that into
 * element and symbol, and Show switches the caster's two auras before it blesses.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The symbol shows which of the two stances begins.</summary>
[Shows(ActiveAbilityType.PraxillaImperatives)]
public sealed class PraxillaImperativesVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// Without a root group or a ReceiveEffect step this is false, so the Protector look is the
    /// fallback.
    /// </summary>
    private bool IsConqueror => RootGroup?.GetGroupMessage(group => group.Source == nameof(EffectType.ConquerorImperative) && group.GetStepMessage(StepType.ReceiveEffect) != null) != null;
    private Look Stance => Looks.OfDeeds(IsConqueror ? EffectType.ConquerorImperative : EffectType.ProtectorImperative);
    protected override Element? Own => Stance.Element;
    protected override string Thing => Stance.Thing;

    protected override IEnumerator Show()
    {
        Caster.GetVisualElement("AuraConqueror")?.SetActive(IsConqueror);
        Caster.GetVisualElement("AuraProtector")?.SetActive(!IsConqueror);
        return Bless();
    }
}
