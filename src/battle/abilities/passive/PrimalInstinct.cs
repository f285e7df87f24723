/*
 * Watches three events that can bring a unit next to the owner, and answers each with the same
 * attack.
 */
namespace KalnBattle;

/// <summary>Attacks summoned enemies that move or appear next to the owner.</summary>
public sealed class PrimalInstinctAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var isSummon = DSL.HasTrait(DSL.Target, UnitTrait.Summon);
        var isEnemyBesideOwner = DSL.IsAdjacent(DSL.Owner, DSL.Target) & DSL.AreEnemies(DSL.Owner, DSL.Target);
        // Only UnitAdded has to rule out replaced units: a unit that takes the place of another is
        // added without being a new arrival.
        return (DSL.On(EventTriggerType.UnitAfterMove) & isSummon & isEnemyBesideOwner)
            | (DSL.On(EventTriggerType.UnitDisplaced) & isSummon & isEnemyBesideOwner)
            | (DSL.On(EventTriggerType.UnitAdded) & isSummon & !DSL.IsReplacedUnit(DSL.Target) & isEnemyBesideOwner);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, DmgDamage(abilityState), AbilityType);
}
