namespace KalnBattle;

/// <summary>The owner takes less damage while it stands in a shrub or a dry bush. The effect ends when it moves to other ground.</summary>
public sealed class CamouflageDmgReductionEffect() : BonusEffect(TriggeredAbilityType.Camouflage)
{
    protected override TargetsSelector Targets => CreateTargetSelector(DSL);
    protected override EffectBonus? AttackDamage => Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked, by: DSL.Caster) with { AbilityOrEffect = null };

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        CreateHandleTriggerAbilities(DSL, effect, triggerType);

    public static TargetsSelector GetHidingTiles(DSLFactory dsl, ITargetsSelector source) =>
        dsl.EntitiesWithEffects(dsl.Tiles(source), [EffectType.Shrub_BonusDefense]) +
        dsl.EntitiesWithEffects(dsl.Tiles(source), [EffectType.DryBush_DefenseBonus]);

    public static TargetsSelector CreateTargetSelector(DSLFactory dsl) => dsl.Units(GetHidingTiles(dsl, dsl.Owner), unique: true);

    /// <summary>During PreUnitMove the event's caster tile is the tile to which the move leads.</summary>
    public static List<ITriggeredAbility>? CreateHandleTriggerAbilities(DSLFactory dsl, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.PreUnitMove
            ? [dsl.Triggered(dsl.OwnerIsCaster & dsl.AmountIsZero(GetHidingTiles(dsl, dsl.CasterTile)), dsl.RemoveEffect(dsl.Entity(effect)))]
            : null;
}
