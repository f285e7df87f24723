/*
 * Combines a damage bonus that grows with the effect level and two effects concerning the owner's
 * revival. Those two have no automatic activation: AbilityInit and TurnStart_EffectActivation
 * switch them on, and a UnitRevived event switches them off. While the overkill effect is applied,
 * its target carries the PreventOverkill flag.
 */
namespace KalnBattle;

/// <summary>Gives extra damage for each level of the effect.</summary>
public sealed class FuelledByFury_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.FuelledByFury)
{
    protected override EffectBonus? AttackDamage => Plus(GetCurrentExtraDamage(Variable(Var.extraDmg)), OwnerAttacks, by: DSL.Owner);

    /// <summary>
    /// Takes extraDmg from the given ability state and scales it by the same private overload as
    /// the attack bonus, so the number in the ability's text follows the one used in combat.
    /// </summary>
    public IAmountFormula GetCurrentExtraDamage(AbilityState abilityState) => GetCurrentExtraDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config));
    /// <summary>
    /// The level is a plain factor: extraDmg 10 at level 3 gives 30, and level 0 would give
    /// nothing.
    /// </summary>
    private IAmountFormula GetCurrentExtraDamage(IAmountFormula extraDmg) => DSL.Multiply(extraDmg, DSL.EffectLevel(DSL.Effect));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = GetCurrentExtraDamage(abilityState).Calculate(entities) };
}

/// <summary>Active while the owner's ability can still revive it this turn.</summary>
public sealed class FuelledByFury_CanReviveEffect() : BaseEffect(TriggeredAbilityType.FuelledByFury, hasAutomaticActivation: false)
{
    /// <summary>
    /// DSL.True puts no condition on whose turn starts. Deactivation is stricter: the current
    /// ability must be FuelledByFury, so a revival by another ability leaves this effect active.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AbilityInit => React(DSL.OwnerIsActor, DSL.ActivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(DSL.True, DSL.ActivateEffect(effect)),
            EventTriggerType.UnitRevived =>
                React(DSL.OwnerIsTarget & DSL.CurrentAbilityIs(TriggeredAbilityType.FuelledByFury), DSL.DeactivateEffect(effect)),
            _ => null,
        };
}

/// <summary>Prevents overkills of the owner until it has been revived, because an overkill would rule out the revival.</summary>
public sealed class FuelledByFury_BlockOverkillEffect() : BaseEffect(TriggeredAbilityType.FuelledByFury, hasAutomaticActivation: false)
{
    public override int Priority => -100;

    /// <summary>
    /// The flag sits on the unit and not in the effect, so RevertInternal has to remove it or the
    /// unit would keep its protection after the effect ends.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.PreventOverkill);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.PreventOverkill);

    /// <summary>
    /// Differs from FuelledByFury_CanReviveEffect in the last case: a revival of the owner by
    /// whichever ability ends the protection, until a later turn start activates it again.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AbilityInit => React(DSL.OwnerIsActor, DSL.ActivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(DSL.True, DSL.ActivateEffect(effect)),
            EventTriggerType.UnitRevived => React(DSL.OwnerIsTarget, DSL.DeactivateEffect(effect)),
            _ => null,
        };
}
