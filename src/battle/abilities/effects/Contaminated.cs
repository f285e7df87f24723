/*
 * Spreads a temporary armour reduction from a tile to the unit that stands on it. Applying the
 * effect, a move that ends there and the start of a turn all run AddEffectBehavior. The two
 * triggers first require that the unit is not contaminated yet, while applying skips that check
 * and so renews a contamination.
 */
namespace KalnBattle;

/// <summary>Lowers the armour of units that end a move or start a turn on the tile.</summary>
public sealed class ContaminatedEffect : BaseEffect
{
    protected override bool CanBeImmuneTo => true;

    public override bool EntityIsImmuneToEffect(IEntity entity) =>
        entity.HasTrait(UnitTrait.ContagionsOfOshpel) || entity.IsMechanical() || base.EntityIsImmuneToEffect(entity);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ExecuteBehaviour(AddEffectBehavior(), new AbilityEntities(owner: owner));

    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAfterMove => React(DSL.AreEqual(DSL.Actor, UnitOnTile) & UnitIsClean, AddEffectBehavior()),
            EventTriggerType.TurnStart_EffectActivation => React(UnitIsClean, AddEffectBehavior()),
            _ => base.CreateHandleTriggerAbilities(entities, effect, triggerType),
        };

    private TargetsSelector UnitOnTile => DSL.Units(DSL.Owner, unique: true);
    private AbilityTrigger UnitIsClean => !DSL.HasEffect(UnitOnTile, EffectType.Contaminated_Unit);

    /// <summary>Contaminates the unit on the tile. A new contamination replaces an old one.</summary>
    private AbilityBehaviour AddEffectBehavior()
    {
        // Machines, carriers of the contagion and immune units are filtered out here as well,
        // because the behaviour selects its units itself.
        var units = UnitOnTile - DSL.MechanicalUnits(UnitOnTile);
        var exposed = DSL.UnitsWithoutTrait(DSL.UnitsWithoutTrait(units, UnitTrait.ContagionsOfOshpel), UnitTrait.Immune);
        // The removal has to come first, since in the opposite order it would take away the
        // contamination that was just added.
        return DSL.RemoveEffect(exposed, EffectType.Contaminated_Unit)
            & DSL.AddDynamicStatModifierEffect(exposed, EffectType.Contaminated_Unit, StatType.FixedArmor, DSL.TurnsFromRounds(1));
    }
}
