#nullable disable annotations // tiles may be empty
using KalnCore;

namespace KalnBattle.AI;

// Attacks of the current roster that are scored by how many they reach.

/// <summary>Takes two turns, and fires on whoever comes first.</summary>
public sealed class AnnihilatorBeamPlaybook() : Playbook<AnnihilatorBeamAbility>(ActiveAbilityType.AnnihilatorBeam)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        Ability.Config.GetNumberConstant(AbilityConstantType.nrOfTargets) >= 1 && Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}

/// <summary>The more hits, the likelier; the more enemies stand around the caster, the better.</summary>
public sealed class BloodyFuryPlaybook() : Playbook<BloodyFuryAbility>(ActiveAbilityType.BloodyFury)
{
    const int ADJACENT_ENEMIES_UTILITY = 10, PROBABILITY_PER_HIT = 20;

    protected override Fix64 GetUseProbability(IEntity unit) =>
        (PROBABILITY_PER_HIT * Ability.GetNumTotalHits().CalculateAverage(new AbilityEntities(caster: unit, owner: unit))).Pct();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster.GetCurrentOwnerEntityId()).Count;
        return ScoreTargets(caster, casterPosition, _ => 1 + ADJACENT_ENEMIES_UTILITY * enemies, minUtility: 1);
    }
}

/// <summary>The more enemies stand around the caster, the better.</summary>
public sealed class CordClawPlaybook() : Playbook<CordClawAbility>(ActiveAbilityType.CordClaw)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count;
        return ScoreTargets(caster, casterPosition, _ => enemies, minUtility: 1);
    }
}

/// <summary>Needs a chain of two enemies at least.</summary>
public sealed class DarkTalonStrikePlaybook() : Playbook<DarkTalonStrikeAbility>(ActiveAbilityType.DarkTalonStrike)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.FindLongestChainOfEnemies(caster, context.Target).Count - 1, minUtility: 1);
}

/// <summary>From the second turn on, and from a distance.</summary>
public sealed class DeathScreamPlaybook() : Playbook<DeathScreamAbility>(ActiveAbilityType.DeathScream)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    public override bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) =>
        Query.GetAdjacentEnemies(position, unit).Count == 0;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.GetAdjacentTargets().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}

/// <summary>Counts all who stand near the area, closer ones more, friends as well as enemies.</summary>
public sealed class DutyEternalPlaybook() : Playbook<DutyEternalAbility>(ActiveAbilityType.DutyEternal)
{
    const int PercentPerTurn = 33;

    public override bool CanHandleNullCasterTile => true;

    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        int turnsReady = unit.GetBaseUnitComponent()!.FinishedTurns - Ability.Config.GetNumberConstant(AbilityConstantType.initialCooldownTurns);
        return (Fix64)(turnsReady * PercentPerTurn + PercentPerTurn) / 100;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int score = 1;
            foreach (var tile in Ability.GetTargetAreaTiles(context.Target).Select(context))
                foreach (var unit in Query.GetSurroundingUnits(tile, 2))
                    score += Query.GetDistance(unit, tile) < 2 ? 10 : 1;
            return score;
        }
    }
}

/// <summary>A charge that takes two turns.</summary>
public sealed class HereWeComePlaybook() : Playbook<HereWeComeAbility>(ActiveAbilityType.HereWeCome)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) => ScoreTargets(
        caster, casterPosition,
        context => HereWeComeAbility.GetPathTiles(DSL).SelectTiles(context).Count(tile => tile.GetUnit(State).IsEnemy(caster, State)),
        minUtility: 1, fromWholePosition: true);
}

/// <summary>Needs four enemies in reach, as long as there are three left.</summary>
public sealed class FrenziedFiringPlaybook() : Playbook<FrenziedFiringAbility>(ActiveAbilityType.FrenziedFiring)
{
    static readonly Fix64 MIN_UTILITY = 4;
    const int FewEnemies = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits().Count;
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        return targets.Count == 0
            ? new()
            : GenerateBucket(casterPosition, targets[0], targets.Count, enemies < FewEnemies ? (Fix64)int.MinValue : MIN_UTILITY);
    }
}

/// <summary>Needs three enemies in reach, or all there are.</summary>
public sealed class GauntletsOfSarmanePlaybook() : Playbook<GauntletsOfSarmaneAbility>(ActiveAbilityType.GauntletsOfSarmane)
{
    const int MIN_UNITS_TO_HIT = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits(), UnitSelectionType.OnlyTargetable).Count();
        int hit = Ability.GetAllTargetsSelector().SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count;
        return ScoreTargets(caster, casterPosition, _ => hit, minUtility: Math.Min(MIN_UNITS_TO_HIT, enemies));
    }
}

/// <summary>The more hits there are to spread, the likelier.</summary>
public sealed class GloomdartPlaybook() : Playbook<GloomdartAbility>(ActiveAbilityType.Gloomdart)
{
    const int MaxHits = 9;

    protected override Fix64 GetUseProbability(IEntity unit) =>
        Fix64.Ceiling((Fix64)100 * Ability.NrOfHitsFormula().CalculateAverage(default) / MaxHits) / 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count, minUtility: 1);
}

/// <summary>Grows with the dead, so it waits for the first.</summary>
public sealed class GrudgemaulPlaybook() : Playbook<GrudgemaulAbility>(ActiveAbilityType.Grudgemaul)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int dead = DSL.AllDeadUnits().Count();
        return ScoreTargets(caster, casterPosition, _ => dead, minUtility: 1);
    }
}

public sealed class GunnersKillOnSightPlaybook() : Playbook<GunnersKillOnSightAbility>(ActiveAbilityType.GunnersKillOnSight)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        var caught = DSL.Enemies(DSL.Caster, Ability.GetTargetTiles());
        return ScoreTargets(caster, casterPosition, context => caught.SelectUniqueUnits(context).Count, minUtility: 2, fromWholePosition: true);
    }
}

/// <summary>Also strikes all who were hurt by minds this turn.</summary>
public sealed class BrimflareMissileRackPlaybook() : Playbook<BrimflareMissileRackAbility>(ActiveAbilityType.BrimflareMissileRack)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        int marked = 0;
        foreach (var enemy in Query.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()))
            if (enemy.HasTakenDamageOfDamageProfileThisTurn(DamageProfileType.Psychic)) marked++;
        return ScoreTargets(caster, casterPosition, _ => marked, minUtility: 1);
    }
}

/// <summary>The likelier, the more are pushed at once; three are enough to be sure.</summary>
public sealed class ItItchesPlaybook() : Playbook<ItItchesAbility>(ActiveAbilityType.ItItches)
{
    const int Certain = 3;

    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) =>
        (Fix64)GetMaxNumUnitsAffected(unit, actionTiles) / Certain;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) => ScoreTargets(
        caster, casterPosition,
        context => CanBePushed(casterPosition.MainTile, context.Target.GetUnit(State)) ? GetAffectedUnitsSelector().Count(context) : (Fix64?)null,
        minUtility: 1, fromWholePosition: true);

    TargetsSelector GetAffectedUnitsSelector() => Ability.GetTargetUnits();

    int GetMaxNumUnitsAffected(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        int most = 0;
        foreach (var position in actionTiles)
            foreach (var context in GetEligibleTargetsSelectable(unit, position.MainTile))
                most = Math.Max(most, GetAffectedUnitsSelector().Count(context));
        return most;
    }

    bool CanBePushed(IEntity casterTile, IEntity unit) => unit?.IsDisplaceable() == true && Query.GetMinimumTiles180BehindFromTile(casterTile, unit)
        .Exists(tile => tile.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false));
}

/// <summary>Not for a lone enemy whom the normal attack would kill.</summary>
public sealed class SkarvelVrazzPlaybook() : Playbook<SkarvelVrazzAbility>(ActiveAbilityType.SkarvelVrazz)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int adjacent = Ability.GetAdjacentTargets().Count(context);
            return IsDisallowedTarget(context, adjacent) ? null : 1 + adjacent;
        }
    }

    bool IsDisallowedTarget(AbilityEntities context, int numAdjacentTargets) =>
        numAdjacentTargets <= 0 && Query.GetAdjacentEnemies(context.CasterTile, context.Caster).Count < 2 && WillNormalAttackKill(context);
}

/// <summary>Leaps along a chain of friends of the target.</summary>
public sealed class KissOfDeathPlaybook() : Playbook<KissOfDeathAbility>(ActiveAbilityType.KissOfDeath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

/// <summary>Likes areas that enemies will have to stay beside.</summary>
public sealed class MacroPlasmaIncineratorPlaybook() : Playbook<MacroPlasmaIncineratorAbility>(ActiveAbilityType.MacroPlasmaIncinerator)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            int score = 1;
            foreach (var tile in Ability.GetTargetAreaTiles().SelectTiles(context))
            {
                score++;
                if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
                    score += Query.GetAdjacentEnemies(tile, caster).Count;
            }
            return score;
        }
    }
}

/// <summary>Spares friends.</summary>
public sealed class BrunhalRocketLauncherPlaybook() : Playbook<BrunhalRocketLauncherAbility>(ActiveAbilityType.BrunhalRocketLauncher)
{
    const int MainTargetWeight = 3;

    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int score = context.Target.GetUnit(State) is { } main ? MainTargetWeight * Side(main) : 0;
            foreach (var unit in Ability.GetAdditionalTargets().SelectAllUnits(context)) score += Side(unit);
            return score;
        }

        int Side(IEntity unit) => unit.IsFriend(caster, State) ? -1 : 1;
    }
}

/// <summary>Takes two turns and needs room: only a full cone will do.</summary>
public sealed class NeedsMorePokkaPlaybook() : Playbook<NeedsMorePokkaAbility>(ActiveAbilityType.NeedsMorePokka)
{
    static readonly Fix64 UTILITY_PER_ENEMY = 1;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) => ScoreTargets(
        caster, casterPosition, context => IsFullCone(context) ? UTILITY_PER_ENEMY * GetNumEnemiesHit(context) : Fix64.Zero, UTILITY_PER_ENEMY,
        fromWholePosition: true);

    bool IsFullCone(AbilityEntities context) => Ability.GetTilesForConeFromTile().Count(context) == GetMaxTilesForCone();

    int GetNumEnemiesHit(AbilityEntities context) =>
        Ability.GetTilesForConeFromTile().SelectUniqueUnits(context).Count(unit => unit.IsEnemy(context.Caster, State));

    /// <summary>Rows of 3, 4, 5 and more tiles.</summary>
    int GetMaxTilesForCone()
    {
        int range = Math.Max(1, Ability.Config.GetNumberConstant(AbilityConstantType.range));
        return range * (range + 5) / 2;
    }
}

/// <summary>Strikes all in reach.</summary>
public sealed class OverwhelmingWrathPlaybook() : Playbook<OverwhelmingWrathAbility>(ActiveAbilityType.OverwhelmingWrath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        return targets.Count == 0 ? new() : GenerateBucket(casterPosition, targets[0], targets.Count, minUtility: 1);
    }
}

public sealed class PoundThemToDustPlaybook() : Playbook<PoundThemToDustAbility>(ActiveAbilityType.PoundThemToDust)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.AdjacentTiles().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}

public sealed class RadBombardmentPlaybook() : Playbook<RadBombardmentAbility>(ActiveAbilityType.RadBombardment)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition customUtility)
    {
        var caught = DSL.Enemies(DSL.Caster, DSL.Units(Ability.GetAffectedTiles(), unique: true));
        return ScoreTargets(caster, casterPosition, context => caught.SelectAllUnits(context).Count, minUtility: 2);
    }
}
