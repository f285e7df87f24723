/*
 * Resolves the pending shots by collecting the living enemy units and machines that carry the
 * HeavyRailRifle_PendingTarget effect and handing them to StrikeMarked. Units go through the
 * damage methods, which build on each other from base to final amount, while machines only have
 * their cool-downs changed.
 */
namespace KalnBattle;

/// <summary>The announced shots at all marked enemies. Units that have moved take less damage, and the cool-down of marked machines gets longer.</summary>
public sealed class HeavyRailRifle_AttackAbility : FiredPart
{
    public IAmountFormula GetAttackUnitHits() => Constant(Const.nrOfHits);
    public IAmountFormula GetBaseUnitDamageAmount(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackUnitDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Piercing);

    /// <summary>
    /// Reduces first and increases afterwards, so the bonus applies to what is left. With a
    /// dmgPctReduction of 10 and 3 tiles moved, the reduction is 30; a target with both traits gets
    /// extraDmgPct twice, added up before it is applied.
    /// </summary>
    public IAmountFormula GetFinalUnitDamageAmount(AbilityState abilityState, TargetsSelector target)
    {
        var reduced = DSL.ReducedAmount(
            GetBaseUnitDamageAmount(abilityState), DSL.Multiply(Constant(Const.dmgPctReduction), DSL.TilesMovedLastTurn(target)));
        return DSL.IncreasedAmount(reduced, DSL.Sum(ExtraFor(UnitTrait.Vehicle), ExtraFor(UnitTrait.BigTarget)));

        IAmountFormula ExtraFor(UnitTrait trait) => DSL.ConditionalAmount(DSL.HasTrait(target, trait), Constant(Const.extraDmgPct));
    }

    /// <summary>
    /// The damage amount itself is the condition: without damage there is no attack, only a notice
    /// with the target's id.
    /// </summary>
    public AbilityBehaviour GetAttackUnitBehaviour(AbilityState abilityState, TargetsSelector target)
    {
        var damage = GetFinalUnitDamageAmount(abilityState, target);
        return DSL.If(
            damage,
            DSL.AttackWithAbilityDamage(
                DSL.Caster, target, damage, DSL.Direct(GetAttackUnitDamageProfile()), GetAttackUnitHits(), ActiveAbilityType.HeavyRailRifle),
            DSL.Inform(TagKey.Damage_Safe_Target_Unit_Id, target));
    }

    /// <summary>
    /// The chance covers the primary ability alone; the secondary one has its own constant and no
    /// roll.
    /// </summary>
    public AbilityBehaviour GetAttackMachineBehaviour(AbilityState abilityState, TargetsSelector target) =>
        DSL.Maybe(
            DSL.ChangeCooldown(target, DSL.MachinePrimaryAbilityType(target), Constant(Const.cooldownIncrease_2)), Variable(Var.chance, abilityState))
        & DSL.ChangeCooldown(target, DSL.MachineSecondaryAbilityType(target), Constant(Const.cooldownIncrease));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.Enemies(DSL.Owner, DSL.AllAliveUnits() + DSL.AllAliveMachines(), UnitSelectionType.OnlyAlive);
        return StrikeMarked(
            EffectType.HeavyRailRifle_PendingTarget, DSL.EntitiesWithEffects(enemies, [EffectType.HeavyRailRifle_PendingTarget]),
            marked => DSL.Foreach(marked, target => DSL.If(
                DSL.IsUnit(target), DSL.Foreach(DSL.TargetableUnits(target), unit => GetAttackUnitBehaviour(abilityState, unit)),
                GetAttackMachineBehaviour(abilityState, target))));
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => [];
}
