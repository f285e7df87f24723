namespace KalnBattle;

/// <summary>Base of cover from terrain. The effect ends when the unit moves out of the terrain.</summary>
public abstract class CoverEffect(TriggeredAbilityType terrain) : BonusEffect(terrain)
{
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        var moving = triggerType switch
        {
            EventTriggerType.UnitDisplaced => entities.Target,
            EventTriggerType.PreUnitMove => entities.Actor,
            _ => null,
        };
        return moving != null && moving.Equals(entities.Owner)
            ? React(DSL.AmountIsZero(DSL.TilesWithTriggeredAbility(DSL.TargetTiles, terrain)), GetRemoveEffectBehaviour(effect))
            : null;
    }
}
