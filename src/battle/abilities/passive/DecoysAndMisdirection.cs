/*
 * Both abilities wait for a unit to arrive and ask ValidDeadDecoys, inherited from their shared
 * base, whether any decoy counts for it. An enemy is attacked, a friend is strengthened.
 */
namespace KalnBattle;

public sealed class DecoysAndMisdirection_DamageEnemiesAbility : ADecoysAndMisdirectionAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPositionChanged_2) & DSL.AreEnemies(DSL.Owner, DSL.Actor) & DSL.AmountIsGreaterThanZero(ValidDeadDecoys);

    /// <summary>
    /// The whole attack is repeated for each decoy: with two decoys and three hits, the enemy takes
    /// two attacks of three hits.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Repeat(
        DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Actor, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Blast), GetHits(), AbilityType),
        DSL.Count(ValidDeadDecoys));
}

/// <summary>Gives friends that move onto a decoy extra damage. Friends of the Vessikors faction also get another unit next to them.</summary>
public sealed class DecoysAndMisdirection_BuffFriendsAbility : ADecoysAndMisdirectionAbility
{
    /// <summary>
    /// A resurrected friend can turn up on a decoy without moving, hence the second event.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitResurrected) | DSL.On(EventTriggerType.UnitPositionChanged_2)) & DSL.AreFriends(DSL.Owner, DSL.Actor)
        & DSL.AmountIsGreaterThanZero(ValidDeadDecoys);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Sorting comes before First below, so the spawn takes the most useful of the free tiles
        // beside the friend.
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Actor)), UtilityType.Tile, DSL.Owner);
        // The extra damage doesn't depend on the faction; only the spawn does.
        return DSL.AddEffect(EffectType.DecoysAndMisdirection_ExtraDamage, AbilityStateReference, DSL.Owner, DSL.Actor, DSL.One)
            + DSL.If(
                DSL.HasFaction(DSL.Actor, UnitFaction.Vessikors),
                DSL.Spawn(
                    DSL.Owner, DSL.First(tiles, 1), Config.GetStringConstant(Const.unitToSpawn),
                    SummonOptions(abilityState) with { BehaviourBeforeTriggers = MarkAsJustSummoned(EffectType.DecoysAndMisdirection_JustSummonedEffect) }));
    }
}
