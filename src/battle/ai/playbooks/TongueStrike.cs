/*
 * Scores a target by the health, armor and attack that devouring it would yield. For each target,
 * Score first rejects unsuitable ones, then predicts the strike's damage and caps the remaining
 * stats at the limits of the devouring ability. The reachable positions are computed at the first
 * summon checked and shared by later checks until ResetCaches clears them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Pulls in a target that the caster can devour, and prefers the one whose stats bring the most.</summary>
public sealed class TongueStrikePlaybook() : Playbook<TongueStrikeAbility>(ActiveAbilityType.TongueStrike)
{
    private static readonly Fix64 _healthValue = 1, _armorValue = Fix64.Half, _attackValue = 3;

    /// <summary>The positions that the caster can reach, cached for one search.</summary>
    private List<UnitPosition>? _reachablePositions;

    public override void ResetCaches() => _reachablePositions = null;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var devouring = GetAbility_2<NomNomOnDevourAbility>(TriggeredAbilityType.NomNom)!;
        // A caster without a state for the devouring ability gets a fresh one, so the caps below
        // can still be calculated.
        var devouringState = caster.GetAbilityState(TriggeredAbilityType.NomNom) ?? new AbilityState(1);
        return ScoreTargets(caster, casterPosition, Score);

        Fix64? Score(AbilityEntities context)
        {
            var target = context.Target;
            bool isSummon = target.HasTrait(UnitTrait.Summon);
            // A summon that the caster can reach on foot does not need to be pulled.
            if (isSummon && CanWalkTo(caster, target)) return null;
            int damage = Ability.Damage(abilityState).CalculateAverage(context);
            var prediction = Query.GetAttackPrediction(caster, target, context.CasterTile, ActiveAbilityType, damage);
            // Summons pass even if they survive the strike; other targets must be killed by it.
            if (!isSummon && !prediction.WillBeKill) return null;
            // With 9 health left after the average damage and a cap of 6, health counts as 6; with
            // armor 2 and attack 3 under their caps, the score is 6 + 1 + 9 = 16.
            int health = Math.Min(target.GetStat(StatType.Health, StatPart.Current) - prediction.AccurateHealthDamage.Avg, devouring.MaxHp(devouringState));
            int armor = Math.Min(target.GetStat(StatType.Armor, StatPart.Current) - prediction.AccurateArmorDamage.Avg, devouring.MaxArmor(devouringState));
            int attack = Math.Min(target.GetStat(StatType.Attack, StatPart.Current), devouring.MaxAttack(devouringState));
            return health * _healthValue + armor * _armorValue + attack * _attackValue;
        }
    }

    /// <summary>
    /// The cache does not record its caster, so it must be reset before another unit is evaluated
    /// or the board changes.
    /// </summary>
    private bool CanWalkTo(IEntity caster, IEntity target) =>
        (_reachablePositions ??= Query.GetCurrentAndMovablePositionsFor(caster)).Exists(position => Query.AreEntitiesAdjacent(position.Tiles, target));
}
