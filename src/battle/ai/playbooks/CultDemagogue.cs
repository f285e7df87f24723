/*
 * Rates each target by the decoys that would find a tile near it and by the friendly decoys and
 * neophytes already around it. One configured value applies to all of them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with free tiles for decoys around them, and with friendly decoys and neophytes.</summary>
public sealed class CultDemagoguePlaybook() : ComparablePlaybook<CultDemagogueAbility>(ActiveAbilityType.CultDemagogue)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var utility = GetUtilityValue("CultDemagogue_FriendlyDecoysAndNeophytes");
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            // The smaller number counts: with four possible tiles and two decoys to place, it is
            // two.
            int decoys = Math.Min(Ability.PossibleTilesForDecoys().SelectTiles(context).Count, Ability.GetDecoyAmount(abilityState));
            var around = new AbilityEntities(target: context.Target);
            int friends = Ability.FriendlyDecoysAroundTarget().SelectUniqueUnits(around).Count
                + Ability.FriendlyNeophytesAroundTarget().SelectUniqueUnits(around).Count;
            // The 1 lets a target with nothing around it still reach the minimum score.
            return 1 + utility * (decoys + friends);
        }
    }
}
