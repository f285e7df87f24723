namespace KalnBattle;

/// <summary>Adjacent units that the owner has spawned join its attacks, with extra damage.</summary>
public sealed class ShockAssaultAbility : BaseTriggeredAbility
{
    private TargetsSelector GetAffectedUnits() => DSL.Filter(
        DSL.EntitiesWithoutEffects(DSL.Children(DSL.Owner), [EffectType.AttemptedPossession_Possessed]), DSL.IsAdjacent(DSL.Owner, DSL.ActiveTarget));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & DSL.AmountIsGreaterThanZero(GetAffectedUnits());

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(
            GetAffectedUnits(), EffectType.ShockAssault_Buff, StatType.Attack, Variable(Var.extraDmg, abilityState), isHidden: true)
        & DSL.PerformAIAbility(
            DSL.Units(GetAffectedUnits(), unique: true, UnitSelectionType.OnlyAlive), UnitExtensions.GetNormalAttackType, allowOnlyMove: false, DSL.Zero,
            DSL.Target, RatherTheSameTarget);

    /// <summary>Makes the unit attack the owner's target. A unit that can't reach it chooses freely.</summary>
    private UtilityDefinition? RatherTheSameTarget((IEntity Unit, IEntity Target) pair) =>
        pair.Target.IsAlive(State) && Query.AreEntitiesAdjacent(pair.Unit, pair.Target)
            ? new(new OnlyCertainTargetUtility(pair.Target, takeDirectly: false))
            : null;
}
