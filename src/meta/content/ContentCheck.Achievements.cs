/*
 * Checks achievements by walking two views of the same list: the typed configuration supplies the
 * values, and the JSON supplies the tokens at which findings are reported. What the progression
 * can't count is learned by running its own UpdateConfig on one achievement at a time, with
 * Reporter turning its logged errors into findings. GetMost supplies the upper limit for goals,
 * and the names of texts that achievements need are added to the shared _terms.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Achievements have ids of their own, something to count, and milestones that become harder, can be reached and give a certain reward.</summary>
    private void CheckAchievements()
    {
        HashSet<AchievementId> ids = [];
        for (int i = 0; i < _content.Config.achievements.Count; i++)
        {
            AchievementConfigDto achievement = _content.Config.achievements[i];
            // The index ties the typed achievement to its JSON, so both lists must keep the same
            // order and length.
            JToken at = _files.Game["achievements"]![i]!;
            if (!ids.Add(achievement.achievementId)) _files.Report(at, $"another achievement is called '{achievement.achievementId.GetStringValue()}' too");
            // The progression logs by itself what it can't count.
            new AchievementProgression(
                new Reporter(message => _files.Report(at, message)), new AchievementProgressionData(), Placeholder.Of<IUnitProgression>(), Placeholder.Of<ILootProgression>(),
                Placeholder.Of<IUserProgressionSave>(), Placeholder.Of<IGameEventService>(), Placeholder.Of<ICampaignProgressions>(), Placeholder.Of<IFeatureUnlocker>())
                .UpdateConfig([achievement]);
            _terms.UnionWith([$"Achievements/{achievement.achievementId.GetStringValue()}_name", $"Achievements/{achievement.taskId}_description"]);
            // As last begins at 0, a first goal of 0, or a missing one, is reported.
            int last = 0, most = GetMost(achievement.taskId);
            foreach (JToken milestone in at["milestones"] ?? new JArray())
            {
                int goal = (int?)milestone["goal"] ?? 0;
                if (goal <= last) _files.Report(milestone, $"its goal must be more than {last}");
                if (goal > most) _files.Report(milestone, $"nobody can reach more than {most}");
                // A wrong goal becomes the next limit too: with 10, 3, 5 only the 3 is reported.
                last = goal;
                string reward = (string?)milestone["reward"] ?? "";
                // The part before ':' is looked up among the drop tables, so 'x:5' is refused if a
                // table 'x' exists.
                if (reward.Contains('%') || _content.Config.loot.dropTables.ContainsKey(reward.Split(':')[0])) _files.Report(milestone, $"'{reward}' leaves the reward to chance");
                else CheckRewards(milestone["reward"] ?? "");
            }
        }
    }

    /// <summary>The largest number that a player can reach. It is only limited where owned heroes are counted.</summary>
    private int GetMost(AchievementTaskId task)
    {
        // A unit without traits counts as a hero, because null differs from true.
        List<LineupUnitConfigDto> heroes = [.. _units.lineup.Values.Where(unit => unit.traits?.Contains(UnitTrait.MachineOfWar) != true)];
        // A faction adds to the limit only if it has enough heroes to be completed. int.MaxValue
        // lets every goal pass.
        return task switch
        {
            AchievementTaskId.ownHeroes or AchievementTaskId.ownHeroesAtMinRarity or AchievementTaskId.ownHeroesAtMinProgressionIndex or AchievementTaskId.ownHeroesAtMinLevel
                or AchievementTaskId.ownHeroesAtMinRank => heroes.Count,
            AchievementTaskId.ownCompleteFactions => heroes.CountBy(hero => hero.FactionId).Count(faction => faction.Value >= OwnCompleteFactionCounter.HeroesOfCompleteFaction),
            _ => int.MaxValue,
        };
    }

    private sealed class Reporter(Action<string> report) : LoggerBase
    {
        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            // Messages below Error are dropped, so they never become findings.
            if (level >= LogLevel.Error) report(payload == null ? message : $"{message} {payload}");
        }
    }
}
