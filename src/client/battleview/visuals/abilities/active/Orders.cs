/*
 * Chooses the visuals of abilities that mostly need only a ready-made base class for blessing,
 * cursing or addressing units. The one with two stances reads from the messages which stance
 * begins, and takes its element, its symbol and the caster's visible aura from that.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends, and what takes hold of enemies without a blow

/// <summary>The sign tells which of the two stances begins.</summary>
[Shows(ActiveAbilityType.PraxillaImperatives)]
public sealed class PraxillaImperativesVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The conqueror stance counts only if a group from that source also contains a ReceiveEffect
    /// step. Anything else, even a missing root group, means protector.
    /// </summary>
    private bool IsConqueror => RootGroup?.GetGroupMessage(group => group.Source == nameof(EffectType.ConquerorImperative) && group.GetStepMessage(StepType.ReceiveEffect) != null) != null;
    private Look Stance => Looks.OfDeeds(IsConqueror ? EffectType.ConquerorImperative : EffectType.ProtectorImperative);
    protected override Element? Own => Stance.Element;
    protected override string Thing => Stance.Thing;

    protected override IEnumerator Show()
    {
        // One aura is switched on and the other off, so the two don't show together. This happens
        // as soon as Show is called, because it isn't an iterator itself.
        Caster.GetVisualElement("AuraConqueror")?.SetActive(IsConqueror);
        Caster.GetVisualElement("AuraProtector")?.SetActive(!IsConqueror);
        return Bless();
    }
}

[Shows(ActiveAbilityType.AdaptiveStrategy)]
public sealed class AdaptiveStrategyVisuals() : AddressingVisuals(Move.Bless);
[Shows(ActiveAbilityType.AttemptedPossession)]
public sealed class AttemptedPossessionVisuals : CurseAbilityVisuals;
[Shows(ActiveAbilityType.Catalyst)]
public sealed class CatalystVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.CombatRestoratives)]
public sealed class CombatRestorativesVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.CrusadeOfWrath)]
public sealed class CrusadeOfWrathVisuals() : AddressingVisuals(Move.Bless);
[Shows(ActiveAbilityType.DefendTheDivineWork)]
public sealed class DefendTheDivineWorkVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.Heal_TwistedScience)]
public sealed class TwistedScience_HealVisuals : BlessAbilityVisuals;
