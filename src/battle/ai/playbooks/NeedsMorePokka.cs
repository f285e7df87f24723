using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability, which takes two turns, only when its whole cone lies on the board.</summary>
public sealed class NeedsMorePokkaPlaybook() : Playbook<NeedsMorePokkaAbility>(ActiveAbilityType.NeedsMorePokka)
{
    private static readonly Fix64 _utilityPerEnemy = 1;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => IsFullCone(context) ? _utilityPerEnemy * GetNumEnemiesHit(context) : Fix64.Zero, _utilityPerEnemy,
        fromWholePosition: true);

    private bool IsFullCone(AbilityEntities context) => Ability.GetTilesForConeFromTile().Count(context) == GetMaxTilesForCone();

    private int GetNumEnemiesHit(AbilityEntities context) =>
        Ability.GetTilesForConeFromTile().SelectUniqueUnits(context).Count(unit => unit.IsEnemy(context.Caster, State));

    /// <summary>The number of tiles in a full cone, whose rows have 3, 4, 5 and more tiles.</summary>
    private int GetMaxTilesForCone()
    {
        int range = Math.Max(1, Ability.Config.GetNumberConstant(AbilityConstantType.range));
        return range * (range + 5) / 2;
    }
}
