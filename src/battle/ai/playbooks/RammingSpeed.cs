
/*
 * Builds one event list in stages: hits on the target, recoil on the caster, and an explosion if
 * the recoil is fatal. The early return after the recoil keeps the explosion out of every other
 * case.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and to the caster. If the caster dies, it explodes and hits all adjacent units.</summary>
public sealed class RammingSpeedPlaybook() : ComparablePlaybook<RammingSpeedAbility>(ActiveAbilityType.RammingSpeed)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Target and caster are both predicted with the level's minDmg value; their hit counts
        // differ.
        var damage = DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState));
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, damage, Ability.GetHits(), Ability.GetDamageProfile());
        var recoil = GenerateMultiHitAttackPredictions(
            caster, casterPosition, caster, DSL.Caster, damage, Ability.GetHits2(), Ability.GetDamageProfile());
        events.AddRange(recoil);
        // A recoil that merely might kill is not enough; WillBeKill has to be set on one of its
        // events.
        if (!recoil.Exists(hit => hit.DamagePrediction.WillBeKill)) return events;

        var explosion = DSL.Direct(ExplodesAbility.GetDamage(DSL).CalculateAverage(new AbilityEntities(owner: caster)));
        // Centred on the tile the caster moves to, because it explodes there and not where it
        // started.
        var struck = DSL.AdjacentUnits(Ability.GetTileToMoveTo(), unique: true);
        // Friends of the caster are struck as well as enemies, with the same average damage.
        foreach (var side in new[] { DSL.Friends(DSL.Caster, struck), DSL.Enemies(DSL.Caster, struck) })
            events.AddRange(GenerateAttackPredictions(caster, casterPosition, target, side, explosion, damageProfile: DamageProfileType.DirectDamage));
        return events;
    }
}
