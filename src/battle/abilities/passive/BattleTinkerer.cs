/*
 * The abilities work as a chain: the first exchanges the owner's active repair ability, the new
 * repair ability fires the passive one on its target, and the passive one makes that target
 * attack. For a friend the repair comes before the attack; for an enemy there is only the attack.
 */
namespace KalnBattle;

/// <summary>Replaces the owner's normal repair by <see cref="BattleTinkererRepairAbility"/>.</summary>
public sealed class BattleTinkerer_ExchangeRepairAbility_Ability : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Repair)
        & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.BattleTinkererRepair, abilityState);
}

/// <summary>Makes a unit that the owner has worked on attack at once. An enemy attacks its own friends.</summary>
public sealed class BattleTinkererAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The extra damage is removed right after the attack, so it counts for this attack alone.
        var attack = Add(EffectType.BattleTinkerer_ExtraDmg) & DSL.PerformAIAttack(DSL.Target, allowOnlyMove: true)
            & DSL.RemoveEffect(DSL.Target, EffectType.BattleTinkerer_ExtraDmg);
        return DSL.If(
            DSL.AreFriends(DSL.Owner, DSL.Target), attack, Add(EffectType.FriendlyFire) & attack & DSL.RemoveEffect(DSL.Target, EffectType.FriendlyFire));
    }

    private AbilityBehaviour Add(EffectType effect) => DSL.AddEffect(effect, AbilityStateReference, DSL.Target);
}

/// <summary>Repairs friends. It can also be used on enemies, which then only attack.</summary>
public sealed class BattleTinkererRepairAbility : RepairAbility
{
    private AbilityTrigger WillRepair => DSL.AreFriends(DSL.Caster, DSL.Target);

    /// <summary>
    /// For an enemy the amount is zero, in line with the behaviour below, which leaves the repair
    /// out.
    /// </summary>
    public override IAmountFormula RepairAmount() => DSL.If(WillRepair, base.RepairAmount(), DSL.Zero);

    /// <summary>
    /// The side of the target is not checked here, so a repairable enemy passes; a null target is
    /// refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: false, removeEffects: false)
            ? TargetingRule.None
            : TargetingRule.TargetIsRepairable;

    protected override AbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var tinker = DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.BattleTinkerer, caster: DSL.Caster, target: DSL.Target);
        return DSL.If(WillRepair, base.CreateBehaviour(abilityState) & tinker, tinker);
    }
}
