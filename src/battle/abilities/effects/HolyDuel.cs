/*
 * Ties the three effects of a duel to one ability: the taunt passes the types of the other two to
 * its base class, which they don't share.
 */
namespace KalnBattle;

/// <summary>A duel that ends for both units at the same time.</summary>
public sealed class HolyDuel_TauntEffect() : DuelTauntEffect(ActiveAbilityType.HolyDuel, EffectType.HolyDuel_ExtraDmg, EffectType.HolyDuel_DmgReduction)
{
    protected override TargetsSelector Targets => DSL.Alive(DSL.Owner);
    /// <summary>
    /// The opponent's taunt takes its turns from this effect.
    /// </summary>
    protected override void BindOpponent(IEntity effect, IEntity opponent, EffectBuilder toOwner) => AddSubEffectWithSameTurns(effect, opponent, toOwner, EffectType.Taunted_OnlySpecificTargets);
}

public sealed class HolyDuel_ExtraDmgEffect() : DuelExtraDmgEffect(ActiveAbilityType.HolyDuel);
public sealed class HolyDuel_DmgReductionEffect() : DuelDmgReductionEffect(ActiveAbilityType.HolyDuel);
