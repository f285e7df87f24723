using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Live events, with all that their modules name.</summary>
    void CheckLiveEvents()
    {
        var configs = _content.Config.liveEvents?.kalnLiveEventConfigs ?? [];
        for (int i = 0; i < configs.Count; i++) RecordCheck.RunRecord(_files, _files.Game["liveEvents"]!["kalnLiveEventConfigs"]![i]!, configs[i].GetType());
        foreach (JToken tier in _files.Game.SelectTokens("loot.tieredProgressRewards.*[*]")) CheckRewardOrChest(tier["chestRewardId"]);
        foreach (var (name, family) in _content.Server.liveEvents)
        {
            JToken at = _files.Server["liveEvents"]![name]!;
            // Points and quests of one event may serve another.
            if (family.liveEventConfigId is { } id && !configs.Any(config => config.eventName.GetStringValue() == id) && !_content.Server.liveEvents.ContainsKey(id)) _files.Report(at["liveEventConfigId"]!, $"there is no live event '{id}'");
            if (family is { everyDays: > 0, days: { } days } && days + family.announcedDays + family.daysToCollect > family.everyDays) _files.Report(at, "it would be seen twice at a time");
            foreach (string group in family.questGroups.Values.SelectMany(groups => groups))
                if (_content.Config.quests.groups?.ContainsKey(group) != true) _files.Report(at["questGroups"]!, $"there is no group of quests '{group}'");
            foreach (JToken reward in at.SelectTokens("leaderboard..rewardId")) CheckRewardOrChest(reward);
            foreach (JToken module in at["modules"]!) CheckModule(module);
        }
    }

    void CheckModule(JToken module)
    {
        if (!Enum.TryParse((string?)module["type"], out LiveEventModuleType type) || type == LiveEventModuleType.Unknown)
        {
            _files.Report(module, $"there is no module '{module["type"]}'");
            return;
        }
        RecordCheck.RunRecord(_files, module, type == LiveEventModuleType.OfferProduct ? typeof(OfferProductDto) : LiveEventComponentHelper.CreateModuleData(type).GetType(), "type");
        if ((string?)module["uuid"] is not ['@', ..] && type != LiveEventModuleType.OfferProduct) _files.Report(module, "its uuid must begin with '@', or two events would share it");
        foreach (JToken term in module.SelectTokens("config.*").Where(term => ((JProperty)term.Parent!).Name.EndsWith("LocaKey"))) CheckTerm((string?)term);
        CheckNames(module, "..battleSetId", id => _content.Config.battles.battleSets?.ContainsKey(id) == true, "battles");
        CheckNames(module, "..progressRewardsConfigId", id => _content.Config.loot.tieredProgressRewards?.ContainsKey(new(id)) == true, "rewards");
        CheckNames(module, "..heroId", _units.lineup.ContainsKey, "heroes");
        CheckNames(module, "..featuredHeroes[*]", _units.lineup.ContainsKey, "heroes");
        foreach (JToken enemy in module.SelectTokens("..enemies[*]")) CheckEnemy(enemy.ToString(), enemy);
        foreach (JToken reward in module.SelectTokens("..rewardId").Concat(module.SelectTokens("..rewards[*]")))
            if (reward is JValue) CheckRewardOrChest(reward);
    }

    void CheckNames(JToken place, string path, Func<string, bool> isThere, string kind)
    {
        foreach (JToken name in place.SelectTokens(path))
            if (!isThere(name.ToString())) _files.Report(name, $"there are no {kind} '{name}'");
    }

    void CheckRewardOrChest(JToken? reward)
    {
        if (reward != null && reward.ToString() != "" && !_content.Config.loot.chests.ContainsKey(reward.ToString())) CheckRewards(reward);
    }
}
