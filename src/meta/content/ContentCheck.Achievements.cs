using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Achievements have ids of their own, something to count, and milestones that become harder and give a certain reward.</summary>
    private void CheckAchievements()
    {
        HashSet<AchievementId> ids = [];
        for (int i = 0; i < _content.Config.achievements.Count; i++)
        {
            AchievementConfigDto achievement = _content.Config.achievements[i];
            JToken at = _files.Game["achievements"]![i]!;
            if (!ids.Add(achievement.achievementId)) _files.Report(at, $"another achievement is called '{achievement.achievementId.GetStringValue()}' too");
            // It tells itself what it cannot count.
            new AchievementProgression(
                new Reporter(message => _files.Report(at, message)), new AchievementProgressionData(), Placeholder.Of<IUnitProgression>(), Placeholder.Of<ILootProgression>(),
                Placeholder.Of<IUserProgressionSave>(), Placeholder.Of<IGameEventService>(), Placeholder.Of<ICampaignProgressions>(), Placeholder.Of<IFeatureUnlocker>())
                .UpdateConfig([achievement]);
            _terms.UnionWith([$"Achievements/{achievement.achievementId.GetStringValue()}_name", $"Achievements/{achievement.taskId}_description"]);
            int last = 0;
            foreach (JToken milestone in at["milestones"] ?? new JArray())
            {
                int goal = (int?)milestone["goal"] ?? 0;
                if (goal <= last) _files.Report(milestone, $"its goal must be more than {last}");
                last = goal;
                string reward = (string?)milestone["reward"] ?? "";
                if (reward.Contains('%') || _content.Config.loot.dropTables.ContainsKey(reward.Split(':')[0])) _files.Report(milestone, $"'{reward}' leaves the reward to chance");
                else CheckRewards(milestone["reward"] ?? "");
            }
        }
    }

    private sealed class Reporter(Action<string> report) : LoggerBase
    {
        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            if (level >= LogLevel.Error) report(payload == null ? message : $"{message} {payload}");
        }
    }
}
