/*
 * Carries out a prepared area attack around the caster once it is fired by name. The pending mark
 * goes first, then the strike runs as one atomic group together with the notices about who was
 * spared. Clearing fire, removing the dead and pushing follow in that order.
 */
namespace KalnBattle;

/// <summary>Strikes all enemies in range, except those on tiles with first aid, removes the fires, and pushes near units away.</summary>
public sealed class TheWrathOfUlveshUnleashed_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        EffectType[] protection = [EffectType.FirstAidHeal];
        var range = Constant(Const.range);
        var area = DSL.SurroundingTiles(DSL.Caster, includeCenter: false, range);
        // A large unit is spared only if all its tiles in the area have first aid; one uncovered
        // tile is enough to be found here.
        var units = DSL.Units(DSL.EntitiesWithoutEffects(area, protection), unique: true);
        // Cached so that the later steps handle the very units that were struck, even after some
        // have died.
        var targets = DSL.Cache(DSL.Enemies(DSL.Caster, units), matchAbilityEntities: false);
        var strike = DSL.AttackWithAttackDamage(
                DSL.Caster, targets, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Scorv), GetHits(),
                ActiveAbilityType.TheWrathOfUlveshUnleashed)
            & DSL.Foreach(DSL.EntitiesWithEffects(area, protection), tile => DSL.Inform(TagKey.Damage_Safe_Target_Tile_Id, tile))
            & DSL.Foreach(units - targets, unit => DSL.Inform(TagKey.Damage_Safe_Target_Unit_Id, unit));
        // Fire is also cleared under the caster, whose own tile is not struck. The push takes
        // adjacent enemies whether or not first aid spared them.
        return DSL.RemoveEffect(DSL.Caster, EffectType.TheWrathOfUlveshUnleashed_PendingTarget)
            & DSL.Inform(TagKey.Attack_Range, range)
            & DSL.AtomicGroup(GroupType.Ability_Attack, strike)
            & DSL.RemoveEffect(DSL.SurroundingTiles(DSL.Caster, includeCenter: true, range), EffectType.Fire)
            & DSL.KillDeadUnits(DSL.Caster, targets)
            & DSL.Foreach(targets, target => DSL.RemoveEffect(DSL.Children(target), EffectType.TwyrraOstelle_JustSummonedEffect))
            & DSL.AtomicGroup(DSL.PushUnit(DSL.Caster, DSL.AdjacentEnemies(DSL.Caster, unique: true)));
    }
}
