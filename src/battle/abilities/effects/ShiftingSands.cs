using KalnCore;

namespace KalnBattle;

/// <summary>The first hit in each turn of others does less harm and throws the owner onto a tile beside it, if one is free.</summary>
/// <remarks>It switches itself: it hears of a blow only when the attack has been counted, and would be off by then.</remarks>
public sealed class ShiftingSandsEffect() : BonusEffect(TriggeredAbilityType.ShiftingSands, hasAutomaticActivation: false)
{
    /// <summary>What can switch the effects on and off.</summary>
    public static readonly OrderedSet<EventTriggerType> TRIGGERS =
        [EventTriggerType.TurnStart_EffectActivation, EventTriggerType.AbilityInit, EventTriggerType.UnitRemoved, EventTriggerType.UnitPositionChanged_1];

    public static TargetsSelector MovableSurroundingTiles(DSLFactory dsl) => dsl.SurroundingTiles(dsl.Owner, includeCenter: false, 1, onlyMovable: true);

    public static AbilityTrigger ShouldBeActiveTrigger(DSLFactory dsl) =>
        !dsl.IsOwnersTurn() & dsl.OwnerIsAlive() & !dsl.HasBeenAttackedThisTurn(dsl.Owner)
        & dsl.AmountIsEqualOrGreater(MovableSurroundingTiles(dsl), dsl.One);

    public static AbilityTrigger ActionAbilityTrigger(DSLFactory dsl) => dsl.On(EventTriggerType.DamageTaken) & dsl.OwnerIsTarget;

    /// <summary>Switches an effect to what the condition says now.</summary>
    internal static List<ITriggeredAbility> Switch(DSLFactory dsl, IEntity effect, AbilityTrigger shouldBeActive) =>
        [dsl.Triggered(shouldBeActive, dsl.ActivateEffect(effect)), dsl.Triggered(!shouldBeActive, dsl.DeactivateEffect(effect))];

    protected override AbilityTrigger ActiveWhen => ShouldBeActiveTrigger(DSL);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        TRIGGERS.Contains(triggerType) ? Switch(DSL, effect, ActiveWhen) : null;

    protected override EffectBonus? AttackDamage => PercentLess(Constant(Const.defensePct), OwnerIsAttacked);

    protected override AbilityTrigger ReactsWhen => ActionAbilityTrigger(DSL);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.MoveUnit(DSL.Owner, DSL.PickRandomly(MovableSurroundingTiles(DSL), 1), new() { MovementAbility = TriggeredAbilityType.ShiftingSandsMovement })
        & DSL.DeactivateEffect(effect);
}
