/*
 * Checks quests, letters, news and guilds by reading the typed configuration and the JSON side by
 * side: the typed objects give the values, and the JSON token at the same index gives the place of
 * a finding. Names of texts are only collected in _terms, which CheckTexts compares with the texts
 * after these checks have run. Rewards and chests go to CheckRewards and CheckChest. Tasks of
 * quests are tried out on real handlers with placeholder progress, in GetWhatTaskMisses.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Checks that quests have unique names, tasks that a handler counts, and existing quests to follow them.</summary>
    private void CheckQuests()
    {
        JToken quests = _files.Game["quests"]!;
        // A level without a chestId is itself the place of the finding, as there is no token to
        // point at.
        foreach (JToken level in quests["levels"] ?? new JArray()) CheckChest(level["chestId"] ?? level, new((string?)level["chestId"]));
        foreach (JToken day in _files.Server["dailyLoginBonus"] ?? new JArray()) CheckRewards(day["reward"]!);
        HashSet<string> names = [];
        NullLogger log = new();
        // These handlers are only asked whether they count what is already there. No battle is
        // played on them, so placeholders do for the progress they would read.
        var handlers = QuestTaskHandlerUtil.MapTaskHandlers(
            Placeholder.Of<IUnitPropertiesProvider>(), Placeholder.Of<IGuildProgression>(), Placeholder.Of<IPlayerProgression>(), Placeholder.Of<IUnitProgression>(),
            Placeholder.Of<ICampaignProgressions>(), Placeholder.Of<IBattlePassProgression>(), log, new("", LogTopic.Quests, log));
        foreach (var (id, group) in _content.Config.quests.groups ?? [])
        {
            for (int i = 0; i < group.quests.Count; i++) CheckQuest(group.quests[i], quests["groups"]![id]!["quests"]![i]!);
        }
        // Guild quests go through the same function and share the set of names, so a guild quest
        // cannot be called like a quest of the player.
        foreach (var (id, group) in _content.Global.guild.quests?.groups ?? [])
        {
            for (int i = 0; i < group.quests.Count; i++) CheckQuest(group.quests[i], _files.Global["guild"]!["quests"]!["groups"]![id]!["quests"]![i]!);
        }
        // This has to come after both loops, because a quest may be followed by one that stands
        // later in the list, and names is complete only now.
        foreach (JToken next in quests.SelectTokens("groups.*.quests[*].successorQuests[*]"))
        {
            if (!names.Contains((string)next!)) _files.Report(next, $"there is no quest '{next}'");
        }

        void CheckQuest(QuestConfigDto quest, JToken at)
        {
            if (!names.Add(quest.name)) _files.Report(at, $"another quest is called '{quest.name}' too");
            // Without a locaKey the text is named after the quest: a quest 'win3' needs
            // 'Quests/win3_name'.
            _terms.Add($"Quests/{quest.locaKey ?? $"{quest.name}_name"}");
            CheckRewards(at["rewards"] ?? new JArray());
            if (quest.chestId != null) CheckChest(at["chestId"]!, new(quest.chestId));
            if (string.IsNullOrEmpty(quest.icon)) _files.Report(at, "it has no icon");
            if (quest.tasks.Count == 0) _files.Report(at, "it has no tasks");
            for (int i = 0; i < quest.tasks.Count; i++)
            {
                JToken task = at["tasks"]![i]!;
                _terms.Add($"Quests/{quest.tasks[i].locaKey}");
                // This finding does not end the checks of the task, so a task with an unknown name
                // can also be reported for its target. The checks of target, group and parameters
                // below exclude each other, and the first that fails is told.
                if (!Enum.TryParse(quest.tasks[i].name, ignoreCase: true, out QuestTaskType type) || type == QuestTaskType.Unknown) _files.Report(task, $"there is no task '{quest.tasks[i].name}'");
                if (quest.tasks[i].target < 1) _files.Report(task, "its target must be more than 0");
                else if (at.Path.Contains($".{LocalQuests.Group}.") && handlers.GetValueOrDefault(type)?.CountsWhatIsThere == true)
                    _files.Report(task, "the player may have done it long ago, and only a server would know");
                else if (GetWhatTaskMisses(type, quest.tasks[i]) is { } problem) _files.Report(task, problem);
            }
        }
    }

    private void CheckLetters()
    {
        HashSet<string> ids = [];
        foreach (JToken letter in _files.Server["letters"] ?? new JArray())
        {
            // A missing id becomes an empty one, and both are reported by the same condition. Add
            // returns false for an id that an earlier letter has.
            string id = (string?)letter["id"] ?? "";
            if (id == "" || !ids.Add(id)) _files.Report(letter, "it needs an id of its own");
            _terms.UnionWith([$"Letters/{id}_title", $"Letters/{id}_body", (string?)letter["sender"] ?? ""]);
            CheckRewards(letter["rewards"] ?? new JArray());
        }
    }

    private void CheckNews()
    {
        HashSet<string> ids = [];
        foreach (JToken post in _files.Server["news"] ?? new JArray())
        {
            string id = (string?)post["id"] ?? "";
            if (id == "" || !ids.Add(id)) _files.Report(post, "it needs an id of its own");
            // Only 'date' is required. 'headlineUntil' may be absent, but must have the same form
            // when it is there.
            foreach (string day in (string[])["date", "headlineUntil"])
                if ((post[day] != null || day == "date") && !DateTime.TryParseExact((string?)post[day], "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _))
                    _files.Report(post, $"its {day} must be a day such as 2026-12-24");
            _terms.UnionWith([$"News/{id}_title", $"News/{id}_description", $"News/{id}_body"]);
        }
    }

    private void CheckGuilds()
    {
        HashSet<string> ids = [];
        var emblems = _content.Config.guilds.emblems?.Select(emblem => emblem.emblemId).ToHashSet() ?? [];
        var levels = _content.Global.guild.guildLevelsConfig ?? [];
        // The index is needed to find the JSON of the same guild, so both lists must keep the same
        // order.
        for (int i = 0; i < _content.Server.guilds.Count; i++)
        {
            var (guild, at) = (_content.Server.guilds[i], _files.Server["guilds"]![i]!);
            if (guild.id == "" || !ids.Add(guild.id) || guild.id.Any(c => !char.IsAsciiLetterOrDigit(c))) _files.Report(at, "it needs an id of its own, of letters and digits");
            if (!emblems.Contains(guild.emblem)) _files.Report(at, $"there is no emblem '{guild.emblem}'");
            // Levels count from 1, while the list starts at 0: with 30 entries, 1 to 30 are valid.
            if (guild.level < 1 || guild.level > levels.Count) _files.Report(at, $"there is no guild level {guild.level}");
        }
        CheckRewards(_files.Server["guildLevelRewards"] ?? new JArray());
        CheckRewards(_files.Server.SelectToken("guildPurchases.rewards") ?? new JArray());
        // Without guildPurchases there is nothing to check. Otherwise its offer must be the key of
        // a live event, and only the first module of that event is looked at.
        if (_files.Server["guildPurchases"] is { } purchases && (string?)_content.Server.liveEvents.GetValueOrDefault(_content.Server.guildPurchases.offer)?.modules[0]["displayLocation"] != "guildOffers")
            _files.Report(purchases, "its offer is no live event with something for 'guildOffers'");
        foreach (JToken template in _files.Global.SelectTokens("guild.quests.groups.*.quests[*].rewardTierTemplate"))
        {
            if (_content.Global.guild.quests!.rewardTierTemplate?.ContainsKey((string)template!) != true) _files.Report(template, $"there is no template '{template}'");
        }
        // The two dots search at any depth, so each chestId below the seasons of the guild boss is
        // found wherever it is nested.
        foreach (JToken chest in _files.Server.SelectTokens("guildWar.endOfSeasonRewards[*].chestId").Concat(_files.Server.SelectTokens("guildWar.config['warWinReward','warLossReward']"))
            .Concat(_files.Global.SelectTokens("guildBoss.guildBossSeasonDataConfigsGDTO..chestId"))) CheckChest(chest, new((string?)chest));
        var talk = _content.Server.guildTalk;
        // The number of lines decides which texts are needed: a remark with 3 lines needs those
        // ending in _0, _1 and _2.
        foreach (var (name, lines) in talk.chats.ToDictionary(chat => chat.Key, chat => chat.Value.lines).Concat(talk.remarks)) _terms.UnionWith(Enumerable.Range(0, lines).Select(line => $"GuildTalk/{name}_{line}"));
        // An answer is stored under the name of the remark it replies to, so a key without such a
        // remark could never be used.
        foreach (var name in talk.answers.Keys.Where(name => !talk.remarks.ContainsKey(name))) _files.Report(_files.Server["guildTalk"]!, $"nobody says '{name}'");
        foreach (JToken board in _files.Server.SelectTokens("guildWar.config.zoneTypeConfigs.*.boardId"))
            if (!_content.Boards.Exists(it => it.Id == (string?)board)) _files.Report(board, $"there is no board '{board}'");
    }

    /// <summary>What a task lacks for its handler to count it; null when it is complete.</summary>
    private string? GetWhatTaskMisses(QuestTaskType type, QuestTaskConfigDto task)
    {
        // This task is compared with the campaigns directly and needs both a type and an id. A
        // missing parameter fails the pattern and counts like an unknown campaign.
        if (type == QuestTaskType.BeatLevelOfCampaign)
        {
            bool isThere = task.taskParameters is { campaignType: { } campaignType, campaignId: { } id }
                && _content.Config.battles.campaigns.GetValueOrDefault(campaignType)?.Exists(campaign => campaign.id == id) == true;
            return isThere ? null : "it names no campaign";
        }
        string? problem = null;
        IUnitProgression units = Placeholder.Of<IUnitProgression>();
        // The handlers write their complaints to the Reporter, which keeps only the first one as
        // the result.
        QuestTaskHandlerCollection handlers = new(
            units, Placeholder.Of<IGuildProgression>(), Placeholder.Of<IPlayerProgression>(), units, Placeholder.Of<ICampaignProgressions>(),
            Placeholder.Of<IBattlePassProgression>(), new Reporter(message => problem ??= message));
        // A type without a handler leaves this null. The calls below are then skipped, and the
        // task counts as complete.
        AQuestTaskHandler? handler = handlers.GetTaskHandler(type)?.Use(new QuestTaskData { type = type, target = task.target, taskParameters = task.taskParameters });
        // A won battle and the setting of the first amount make the handler read its parameters,
        // so that it complains if one is missing.
        handler?.BattleEnded(GameMode.Campaign, BattleOutcome.Win, wasLightningVictory: true, Placeholder.Of<IBattleStatisticQuery>());
        handler?.InitializeQuestTaskAmount();
        return problem;
    }
}
