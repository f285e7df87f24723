/*
 * Rates each target by the units that the ability would hit there: Score adds up what Side says
 * about each one, and totals below 1 miss the minimum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores the enemies that the rockets hit against the friends. The unit on the target tile counts three times.</summary>
public sealed class BrunhalRocketLauncherPlaybook() : Playbook<BrunhalRocketLauncherAbility>(ActiveAbilityType.BrunhalRocketLauncher)
{
    private const int MainTargetWeight = 3;

    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            // An empty target tile adds 0. An enemy there with two friends around it gives 3 - 1 -
            // 1 = 1, which just reaches the minimum; a friend there needs four enemies around it:
            // -3 + 4 = 1.
            int score = context.Target.GetUnit(State) is { } main ? MainTargetWeight * Side(main) : 0;
            foreach (var unit in Ability.GetAdditionalTargets().SelectAllUnits(context)) score += Side(unit);
            return score;
        }

        int Side(IEntity unit) => unit.IsFriend(caster, State) ? -1 : 1;
    }
}
