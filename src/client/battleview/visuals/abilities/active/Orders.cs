using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends, and what takes hold of enemies without a blow

public sealed class AdaptiveStrategyVisuals() : StyledAbilityVisuals(Element.Energy, "banner", Move.Bless);
public sealed class CatalystVisuals() : StyledAbilityVisuals(Element.Energy, move: Move.Bless);
public sealed class CombatRestorativesVisuals() : StyledAbilityVisuals(Element.Nature, move: Move.Bless);
public sealed class CrusadeOfWrathVisuals() : StyledAbilityVisuals(Element.Blood, "crusade", Move.Bless);
public sealed class DefendTheDivineWorkVisuals() : StyledAbilityVisuals(Element.Energy, "gear", Move.Bless);

[Shows(ActiveAbilityType.Heal_TwistedScience)]
public sealed class TwistedScience_HealVisuals() : StyledAbilityVisuals(Element.Psychic, move: Move.Bless);

/// <summary>The sign tells which of the two stances begins.</summary>
public sealed class PraxillaImperativesVisuals : StyledAbilityVisuals
{
    private bool IsConqueror => RootGroup?.GetGroupMessage(group => group.Source == nameof(EffectType.ConquerorImperative) && group.GetStepMessage(StepType.ReceiveEffect) != null) != null;
    protected override Element? Own => IsConqueror ? Element.Fire : Element.Plasma;
    protected override string Thing => IsConqueror ? "sword" : "shield";

    protected override IEnumerator Show()
    {
        Caster.GetVisualElement("AuraConqueror")?.SetActive(IsConqueror);
        Caster.GetVisualElement("AuraProtector")?.SetActive(!IsConqueror);
        return Bless();
    }
}

public sealed class AttemptedPossessionVisuals() : StyledAbilityVisuals(Element.Psychic, move: Move.Curse);
