/*
 * Turns a kill by the owner into a new summon with the owner's unit id, placed on the victim's
 * main tile if that can take a unit.
 */
namespace KalnBattle;

/// <summary>When the owner kills a unit that is not mechanical, another unit like the owner appears in its place.</summary>
public sealed class CursedOfTheWalkingRotAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.IsDead(DSL.Target) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow)
        & DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.Target)) & !DSL.IsObjectOrSteppable(DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical);

    /// <summary>
    /// Takes the entities as well, because the owner's stats are read as plain numbers while the
    /// behaviour is being built.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        return DSL.Spawn(DSL.Owner, DSL.MainTileOfUnits(DSL.Target), DSL.UnitIdFromUnit(DSL.Owner), new()
        {
            OverrideStats = [Like(StatType.Health), Like(StatType.FixedArmor), Like(StatType.Attack)],
            OverrideType = UnitOverrideType.Summon,
            EndUnitsTurn = true,
        });

        // Copies the initial value, so a wounded owner still produces a unit with full starting
        // health.
        StatModifier Like(StatType stat) => new(stat, StatPart.Initial, entities.Owner.GetStat(stat, StatPart.Initial));
    }
}
