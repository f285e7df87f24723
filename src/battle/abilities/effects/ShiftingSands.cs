using KalnCore;

namespace KalnBattle;

/// <summary>The first hit in each enemy turn deals less damage and moves the owner to an adjacent free tile.</summary>
/// <remarks>The effect activates and deactivates itself. An automatic refresh would come after the attack has been counted, and would deactivate the effect before it can react.</remarks>
public sealed class ShiftingSandsEffect() : BonusEffect(TriggeredAbilityType.ShiftingSands, hasAutomaticActivation: false)
{
    /// <summary>The events that may activate or deactivate the effects.</summary>
    public static readonly OrderedSet<EventTriggerType> TRIGGERS =
        [EventTriggerType.TurnStart_EffectActivation, EventTriggerType.AbilityInit, EventTriggerType.UnitRemoved, EventTriggerType.UnitPositionChanged_1];

    public static TargetsSelector MovableSurroundingTiles(DSLFactory dsl) => dsl.SurroundingTiles(dsl.Owner, includeCenter: false, 1, onlyMovable: true);

    public static AbilityTrigger ShouldBeActiveTrigger(DSLFactory dsl) =>
        !dsl.IsOwnersTurn() & dsl.OwnerIsAlive() & !dsl.HasBeenAttackedThisTurn(dsl.Owner)
        & dsl.AmountIsEqualOrGreater(MovableSurroundingTiles(dsl), dsl.One);

    public static AbilityTrigger ActionAbilityTrigger(DSLFactory dsl) => dsl.On(EventTriggerType.DamageTaken) & dsl.OwnerIsTarget;

    /// <summary>Activates or deactivates an effect, as the condition says.</summary>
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
