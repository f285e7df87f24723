/*
 * When the owner's move ends, its own tile turns dark and the dark tiles in range spread; a second
 * ability gives the owner its damage healer effect.
 */
namespace KalnBattle;

/// <summary>After each move of the owner, the darkness around it spreads.</summary>
public sealed class NightbannerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var dark = DSL.EntitiesOnTilesWithEffect(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range)), EffectType.Darkness);
        // Each dark tile darkens one random lit neighbour, so three dark tiles add at most three.
        return DSL.Foreach(dark, tile => Darken(DSL.PickRandomly(LitNeighbours(tile), 1))) + Darken(DSL.CasterTile);
    }

    private AbilityBehaviour Darken(TargetsSelector tile) => DSL.AddEffect(EffectType.Darkness, AbilityStateReference, tile);

    /// <summary>
    /// The caster's tile is left out because it is darkened anyway, and picking it would waste a
    /// spread.
    /// </summary>
    private TargetsSelector LitNeighbours(TargetsSelector tile) =>
        DSL.EntitiesOnTilesWithoutEffect(DSL.SurroundingTiles(tile, includeCenter: false) - DSL.CasterTile, EffectType.Darkness);
}

public sealed class NightbannerEffectAbility() : OwnerEffect(EffectType.Nightbanner_DamageHealerEffect);
