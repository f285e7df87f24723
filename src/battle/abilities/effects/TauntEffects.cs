/*
 * Bonds that limit whom a unit may attack. A taunt writes the limit straight into the attack
 * component of its target, while a duel puts a sub-effect for it on the target and an effect on
 * the opponent. The duel also gives the opponent two bonuses bonded back to the target, so in
 * those bonuses the owner is the opponent and the bonded entity is the taunted unit.
 */
namespace KalnBattle;

/// <summary>The bonded unit is the only one that the owner may attack, from where it stands, until they part.</summary>
public sealed class TauntedEffect() : ABondEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override int? Range => 1;
    public override bool KeepOnChangeOwner => false;
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Without a bond there is no taunter to name, so nothing is applied at all.
        if (!effect.HasComponent<BondComponent>()) return;
        var taunter = BondedEntityId(effect);
        var builder = AddEffectBehaviour.DefaultBondEffectBuilder(GetAbilityStateReference(effect), taunter);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_BlockMovement);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_CantUseAbility);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_RefreshUnitTurnFinished);
        // This replaces the list instead of adding to it, so the taunter is the only entry
        // whatever stood there before.
        target.GetComponent<AttackComponent>().OnlyTargets = [taunter];
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<AttackComponent>().OnlyTargets = [];
}

/// <summary>A unit that a taunt held back may have something left to do when it ends.</summary>
public sealed class Taunted_RefreshUnitTurnFinishedEffect() : ABondEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override int? Range => 1;

    /// <summary>
    /// The work is done on revert only. The taunt adds this effect with its own number of turns, so
    /// that its end can set off the check.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.VerifyAndRefreshUnitTurnFinished(target);
}

/// <summary>Two units may attack nobody but each other, and the opponent of the owner has the edge.</summary>
public class DuelTauntEffect(ActiveAbilityType ability, EffectType extraDamage, EffectType damageReduction) : ABondEffect(ability, UnitEffectType.Negative)
{
    protected override bool Adjacent => true;
    public override bool KeepOnChangeOwner => false;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var opponentId = BondedEntityId(effect);
        // If the opponent is no longer in the state, neither side is bound and no bonus is given.
        if (State.Get(opponentId) is not { } opponent) return;
        var abilityState = GetAbilityStateReference(effect);
        // The bonds mirror each other: what goes on the target points to the opponent, and what
        // goes on the opponent points to the target. Swapping the builders would make the bonuses
        // look for the wrong unit.
        var toOwner = AddEffectBehaviour.DefaultBondEffectBuilder(abilityState, target.Id);
        AddSubEffectWithSameTurns(effect, target, AddEffectBehaviour.DefaultBondEffectBuilder(abilityState, opponentId), EffectType.Taunted_OnlySpecificTargets);
        BindOpponent(effect, opponent, toOwner);
        AddSubEffectWithSameTurns(effect, opponent, toOwner, extraDamage);
        AddSubEffectWithSameTurns(effect, opponent, toOwner, damageReduction);
    }

    /// <summary>The opponent stays bound until his own turns are over.</summary>
    protected virtual void BindOpponent(IEntity effect, IEntity opponent, EffectBuilder toOwner) => AddEffectWithSameTurns(effect, opponent, toOwner, EffectType.Taunted_OnlySpecificTargets);
}

/// <summary>
/// Counts when the owner attacks its bonded unit. With extraDmg at 3 it adds 3 against that unit
/// and nothing against others.
/// </summary>
public class DuelExtraDmgEffect(ActiveAbilityType ability) : BonusEffect(ability)
{
    protected override EffectBonus? AttackDamage => EffectBonus.ForAddition(
        DSL.OwnerIsActor & DSL.AreEqual(DSL.Target, BondedEntity), Variable(AbilityVariableType.extraDmg), DSL.Caster, null);
}

public class DuelDmgReductionEffect(ActiveAbilityType ability) : BonusEffect(ability)
{
    /// <summary>
    /// The variable is a positive number and is negated here: 2 becomes -2 on attacks that the
    /// bonded unit makes against the owner.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForAddition(
        DSL.OwnerIsTarget & DSL.AreEqual(DSL.Actor, BondedEntity), DSL.Negative(Variable(AbilityVariableType.dmgReduction)), DSL.Caster, null);
}

/// <summary>A duel that ends for both at the same time.</summary>
public sealed class HolyDuel_TauntEffect() : DuelTauntEffect(ActiveAbilityType.HolyDuel, EffectType.HolyDuel_ExtraDmg, EffectType.HolyDuel_DmgReduction)
{
    protected override TargetsSelector Targets => DSL.Alive(DSL.Owner);
    /// <summary>
    /// A sub-effect hangs on the duel itself, unlike the separate effect that the base class adds,
    /// so the opponent is released together with the owner.
    /// </summary>
    protected override void BindOpponent(IEntity effect, IEntity opponent, EffectBuilder toOwner) => AddSubEffectWithSameTurns(effect, opponent, toOwner, EffectType.Taunted_OnlySpecificTargets);
}

public sealed class HolyDuel_ExtraDmgEffect() : DuelExtraDmgEffect(ActiveAbilityType.HolyDuel);
public sealed class HolyDuel_DmgReductionEffect() : DuelDmgReductionEffect(ActiveAbilityType.HolyDuel);
