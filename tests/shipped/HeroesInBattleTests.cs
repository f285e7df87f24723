/*
 * Plays computer battles between drawn teams until each ability of the heroes has been seen to
 * change something. The names still waiting are the keys of idle, which parallel battles share;
 * the Changes listener of each battle strikes out names as steps are reported. Before each batch,
 * heroes with abilities still waiting move to the front of the draw. The test fails with the names
 * left over once MostBattles is reached.
 */
using System.Collections.Concurrent;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public class HeroesInBattleTests
{
    private const int Side = 5, AtOnce = 12, MostBattles = 360;

    /// <summary>
    /// Some abilities belong to bosses, need others of a certain kind, or have numbers with which the computer never finds them worth its turn: with a hero who has such a one
    /// something would be missing.
    /// </summary>
    [Fact]
    public void EveryAbilityOfEveryHeroIsUsedAndChangesSomething()
    {
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        var heroes = content.Config.units.lineup.Where(hero => battles.Fighters.Contains(hero.Key))
            .Select(hero => (Id: hero.Key, Abilities: (hero.Value.activeAbilities ?? []).Concat(hero.Value.passiveAbilities ?? []).ToArray())).ToArray();
        Assert.NotEmpty(heroes);
        // An ability that several heroes have is one key, so its use by any of them is enough.
        ConcurrentDictionary<string, bool> idle = new(heroes.SelectMany(hero => hero.Abilities).Distinct().Select(ability => KeyValuePair.Create(ability, true)));
        for (var first = 0; !idle.IsEmpty && first < MostBattles; first += AtOnce)
        {
            // Settled before the batch starts, so battles running side by side do not alter each
            // other's draw.
            var wanted = heroes.Where(hero => hero.Abilities.Any(idle.ContainsKey)).Select(hero => hero.Id).ToHashSet();
            Parallel.For(first, first + AtOnce, seed =>
            {
                MersenneTwister random = new(seed);
                // Wanted heroes come first, in an order shuffled by the seed; the first five then
                // meet the next five, which takes at least ten heroes.
                var drawn = heroes.Select(hero => (hero.Id, Place: random.Next(1000))).OrderByDescending(hero => wanted.Contains(hero.Id)).ThenBy(hero => hero.Place).Select(hero => hero.Id).ToList();
                var battle = battles.CreateBattle(battles.Boards[seed % battles.Boards.Count], drawn[..Side], drawn[Side..(2 * Side)]);
                var result = HeadlessBattle.Play(new Only(battle), seed, verify: false, listener: new Changes(name => idle.TryRemove(name, out _)));
                Assert.Null(result.Failure);
            });
        }
        Assert.Equal("", string.Join(' ', idle.Keys.Order(StringComparer.Ordinal)));
    }

    private sealed class Only(BattleConfiguration battle) : IBattleSource
    {
        public BattleConfiguration Create(int seed) => battle;
    }

    /// <summary>Tells whose ability has done something to anybody, and not only cost a turn.</summary>
    private sealed class Changes(Action<string> note) : IStreamListener
    {
        private static readonly HashSet<StepType> _changes =
        [
            StepType.ChangePosition, StepType.UnitDamaged, StepType.HealInfo, StepType.RepairInfo, StepType.AddUnit, StepType.ReceiveEffect, StepType.TransferDamage,
            StepType.UpdateAbilityModification,
        ];

        /// <summary>
        /// Sources of the groups now open, innermost on top. Groups without a source are pushed as
        /// null too, so that each FinishGroup takes off its own entry.
        /// </summary>
        private readonly Stack<string?> _open = [];

        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) => _open.Push(sourceId);
        public void FinishGroup() => _open.Pop();

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            if (!_changes.Contains(actionType) && !tags.ContainsKey(TagKey.UnitStats_RemainingShield)) return;
            // A change counts for all enclosing groups, so an ability that sets off another is
            // noted as well.
            foreach (var name in _open)
            {
                if (name is null) continue;
                note(name);
                // What belongs to an ability begins with its name.
                if (name.IndexOf('_') is > 0 and var end) note(name[..end]);
            }
            // An effect can act outside the group of the ability that caused it; its tags still
            // carry that ability as a number, which the enum turns back into the name used in
            // idle.
            if (tags.TryGetValue(TagKey.Effect_SourceActiveAbility, out var active)) note($"{(ActiveAbilityType)active}");
            if (tags.TryGetValue(TagKey.Effect_SourceTriggeredAbility, out var passive)) note($"{(TriggeredAbilityType)passive}");
        }
    }
}
