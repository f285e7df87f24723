/*
 * Gives a dying owner one last normal attack. The trigger reacts to the owner's pre-death event,
 * and the behaviour then decides whether an attack follows. It reports that decision through two
 * tags first and, if the owner can act, attacks the first of the sorted targets.
 */
namespace KalnBattle;

/// <summary>The owner attacks once more before it dies, unless it died by an overkill.</summary>
public sealed class FinalJusticeAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override AbilityPriority Priority => AbilityPriority.First;

    /// <summary>
    /// Overkills have to pass the trigger, because the behaviour still reports them through
    /// Attack_WasOverkill.
    /// </summary>
    public static AbilityTrigger Trigger(DSLFactory dsl) => dsl.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & dsl.OwnerIsTarget;

    protected override IAbilityTrigger CreateTrigger() => Trigger(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var wasOverkilled = DSL.HasFlag(DSL.Owner, UnitFlag.Overkilled);
        var targets = DSL.Cache(
            DSL.SortUnitsByDamageUtility(
                DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile), DSL.Caster, DSL.UnitNormalAttackType(DSL.Caster),
                new UtilityDefinition(UtilityType.Damage), DSL.NormalAttackDamage(DSL.Caster), UnitSelectionType.Any),
            matchAbilityEntities: false);
        // The options below skip the alive check because the owner is already dying when it
        // attacks.
        var canAct = DSL.AmountIsGreaterThanZero(targets) & !wasOverkilled;
        return DSL.Inform(new OrderedDictionary<TagKey, IAmountFormula>
            {
                { TagKey.IsActingBeforeDeath, DSL.TriggerBoolNumber(canAct) }, { TagKey.Attack_WasOverkill, DSL.TriggerBoolNumber(wasOverkilled) },
            })
            & DSL.If(
                canAct,
                DSL.UseActiveAbility(
                    DSL.Owner, DSL.First(targets, 1), DSL.UnitNormalAttackType(DSL.Owner), AbilityType, AbilityType,
                    new() { SkipEndTurnFlag = true, SkipAliveCheck = true }));
    }
}
