/*
 * Grants the owner block damage and block chance, then reacts to attacks on it. Ice links the
 * parts: a block puts it under the attacker, and a later normal attack from an icy tile can bring
 * a second block chance effect. A blocked melee attack stuns while either chance effect is active.
 */
namespace KalnBattle;

// Gives the owner better blocks. A blocked attacker gets ice on its tiles.

public sealed class AnvilShieldAbility_ApplyAdditionalBlockAndBlockChance : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.AnvilShield_AdditionalBlock, StatType.BlockDamage, Variable(Var.blockDmg, abilityState))
        + DSL.AddStaticStatModifierEffectToOwner(
            EffectType.AnvilShield_BlockChanceBelowHealthCap, StatType.BlockChance, Variable(Var.blockChance, abilityState));
}

public abstract class AnvilShieldPart : BaseTriggeredAbility
{
    protected AbilityTrigger OnBlock => DSL.On(EventTriggerType.UnitBlocked) & DSL.OwnerIsTarget & DSL.IsUnit(DSL.Caster);

    /// <summary>
    /// An effect that is present but inactive does not count here.
    /// </summary>
    protected AbilityTrigger BlocksMoreOften =>
        DSL.HasEffect(DSL.Owner, EffectType.AnvilShield_BlockChanceBelowHealthCap, onlyActive: true)
        | DSL.HasEffect(DSL.Owner, EffectType.AnvilShield_FrozenAttackerAdvantage, onlyActive: true);
}

public sealed class AnvilShieldAbility_ApplyIce : AnvilShieldPart
{
    protected override IAbilityTrigger CreateTrigger() => OnBlock;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.Owner, DSL.Tiles(DSL.Caster));
}

/// <summary>Raises the owner's chance to block before an attacker on ice strikes.</summary>
public sealed class AnvilShieldAbility_FrozenAttackerAdvantage : AnvilShieldPart
{
    /// <summary>
    /// Runs before the attack, so that the bonus is there when the block is decided. The last
    /// condition keeps the two chance effects from adding up, and this one from being added again
    /// while it is active.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & DSL.IsNormalAttack() & DSL.OwnerIsTarget & DSL.HasEffect(DSL.Tiles(DSL.Caster), EffectType.Ice)
        & !BlocksMoreOften;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(
            EffectType.AnvilShield_FrozenAttackerAdvantage, StatType.BlockChance, Variable(Var.blockChance, abilityState));
}

/// <summary>Stuns a blocked melee attacker until the end of its next turn.</summary>
public sealed class AnvilShieldAbility_ApplyStun : AnvilShieldPart
{
    protected override IAbilityTrigger CreateTrigger() => OnBlock & DSL.IsMeleeAttack() & BlocksMoreOften;

    /// <summary>
    /// In the attacker's own turn one turn is added, because the current one uses it up. If a round
    /// is two turns, that makes 3 instead of 2.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Caster,
        DSL.Sum(DSL.TurnsFromRounds(1), DSL.ConditionalAmount(DSL.IsTurnOf(DSL.Caster), DSL.One)));
}
