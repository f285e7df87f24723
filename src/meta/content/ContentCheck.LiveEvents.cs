/*
 * Checks live events in three passes: the event configurations of the game, the event families of
 * the server with their modules, and a calendar in which families may collide. Typed objects
 * supply the values to compare, while the matching JSON tokens mark where _files reports a
 * finding. CheckLiveEvents starts all of it. Modules go through CheckModule, which looks up the
 * names they contain in the content with CheckNames and hands rewards to CheckRewardOrChest.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>After this many days the calendar begins again.</summary>
    private const int DaysOfCalendar = 364;

    /// <summary>Kinds of events of which the game can show only one at a time.</summary>
    private static readonly HashSet<string> _single =
    [
        nameof(LiveEventModuleType.HeroReleaseEvent), nameof(LiveEventModuleType.LinearHeroEvent), nameof(LiveEventModuleType.LegendaryHeroEvent), nameof(LiveEventModuleType.SeasonalEvent),
        nameof(LiveEventModuleType.CampaignEvent), nameof(LiveEventModuleType.MowEvent), nameof(LiveEventModuleType.SyncPvpEvent), nameof(LiveEventModuleType.BattlePassEventModule),
        nameof(LiveEventModuleType.Survival), nameof(LiveEventModuleType.HomeScreenEvent),
    ];

    /// <summary>Checks live events and everything that their modules name.</summary>
    private void CheckLiveEvents()
    {
        // Without live events the list is empty and the loop below never touches the JSON, which
        // may then lack these keys.
        var configs = _content.Config.liveEvents?.kalnLiveEventConfigs ?? [];
        for (int i = 0; i < configs.Count; i++)
        {
            // The same index must lead to the same event in the typed list and in the JSON.
            JToken at = _files.Game["liveEvents"]!["kalnLiveEventConfigs"]![i]!;
            RecordCheck.RunRecord(_files, at, configs[i].GetType());
            if (configs[i] is LinearHeroEventConfigDataDto road) CheckObjectives(road, at);
            if (configs[i] is SyncPvpEventConfigDataDto { ruleset: SyncPvpRuleSet.Boosts_Infested } matches) CheckArmies(matches, at);
        }
        foreach (JToken tier in _files.Game.SelectTokens("loot.tieredProgressRewards.*[*]")) CheckRewardOrChest(tier["chestRewardId"]);
        foreach (var (name, family) in _content.Server.liveEvents)
        {
            JToken at = _files.Server["liveEvents"]![name]!;
            // The id may belong to another event, since events can share points and quests.
            if (family.liveEventConfigId is { } id && !configs.Any(config => config.eventName.GetStringValue() == id) && !_content.Server.liveEvents.ContainsKey(id))
                _files.Report(at["liveEventConfigId"]!, $"there is no live event '{id}'");
            // One round has to hold the announcement, the event and the days to collect. With 7
            // days, 2 announced and 3 to collect the sum is 12: everyDays of 12 passes, 11 is
            // reported. Events without a positive everyDays are skipped.
            if (family is { everyDays: > 0, days: { } days } && days + family.announcedDays + family.daysToCollect > family.everyDays) _files.Report(at, "it would be seen twice at a time");
            // If the configuration has no groups at all, the lookup yields null and every named
            // group is reported.
            foreach (string group in family.questGroups.Values.SelectMany(groups => groups))
                if (_content.Config.quests.groups?.ContainsKey(group) != true) _files.Report(at["questGroups"]!, $"there is no group of quests '{group}'");
            foreach (JToken reward in at.SelectTokens("leaderboard..rewardId")) CheckRewardOrChest(reward);
            foreach (JToken module in at["modules"]!) CheckModule(module);
            // The kinds are gathered from all modules of the family first, so the order of the two
            // modules doesn't matter.
            if (GetSingleModules(family).ToHashSet() is var kinds && kinds.Contains(nameof(LiveEventModuleType.SeasonalEvent)) && !kinds.Contains(nameof(LiveEventModuleType.Survival)))
                _files.Report(at["modules"]!, "a season needs its survival battle, a module 'Survival'");
        }
        CheckCalendar();
    }

    /// <summary>The event's hero always takes part, so an objective that excludes the hero could never be reached.</summary>
    private void CheckObjectives(LinearHeroEventConfigDataDto road, JToken at)
    {
        for (int tier = 0; tier < road.tiers.Length; tier++)
        {
            for (int battle = 0; battle < road.tiers[tier].battles.Length; battle++)
            {
                var (deployed, objectives) = (road.tiers[tier].battles[battle].deployedUnit ?? "", road.tiers[tier].battles[battle].Objectives ?? []);
                // The level is cut off the id before the lookup. Battles that deploy no unit, or
                // one unknown among the npcs, are passed over here without a finding.
                if (!_units.npc.TryGetValue(UnitNamingConventions.GetUnitIdWithoutLevel(deployed), out var hero)) continue;
                for (int i = 0; i < objectives.Count; i++)
                    if (!CanMeet(hero, objectives[i])) _files.Report(at["tiers"]![tier]!["battles"]![battle]!["Objectives"]![i]!, $"nobody can reach it, as '{deployed}' has to fight");
            }
        }
    }

    /// <summary>
    /// Decides from the hero's weapons, traits, faction and abilities alone, without playing the
    /// battle. Kinds of objectives that aren't listed count as reachable.
    /// </summary>
    private bool CanMeet(BaseUnitConfigDto hero, BattleObjective objective)
    {
        // One weapon with a range above 1 is enough to make the hero ranged.
        bool isRanged = hero.weapons.Exists(weapon => weapon.Range > 1);
        // Only weapons of the hero's own kind count: with 5 hits at range 1 and 3 hits at range 2
        // the hero is ranged and hits is 3, so MinHits 4 can't be met. Without weapons hits is 0.
        int hits = hero.weapons.Where(weapon => weapon.Range > 1 == isRanged).Select(weapon => weapon.hits).DefaultIfEmpty().Max();
        string target = objective.ObjectiveTarget ?? "";
        // A target for hits that isn't a whole number makes the objective unreachable, so it gets
        // reported.
        return objective.ObjectiveType switch
        {
            BattleObjectiveType.HasRangedAttack => isRanged,
            BattleObjectiveType.HasNoRangedAttack => !isRanged,
            BattleObjectiveType.MinHits => int.TryParse(target, out int least) && hits >= least,
            BattleObjectiveType.MaxHits => int.TryParse(target, out int most) && hits <= most,
            BattleObjectiveType.Faction => hero.FactionId == target,
            BattleObjectiveType.NotFaction => hero.FactionId != target,
            BattleObjectiveType.Trait => HasTrait(),
            BattleObjectiveType.NotTrait => !HasTrait(),
            BattleObjectiveType.DamageType => DealsDamage(),
            BattleObjectiveType.NotDamageType => !DealsDamage(),
            _ => true,
        };

        bool HasTrait() => hero.traits?.Exists(trait => trait.ToString() == target) == true;
        // Damage can come from a weapon or from one of the two abilities, whose constants name it
        // under keys that begin with 'damageProfile'. Both have to be searched, or NotDamageType
        // would pass wrongly.
        bool DealsDamage() => hero.weapons.Exists(weapon => weapon.DamageProfile.ToString() == target)
            || new[] { hero.PrimaryAbility, hero.SecondaryAbility }.Any(id => id != null && _units.abilities.GetValueOrDefault(id)?.constants?.Any(
                constant => constant.Key.ToString().StartsWith("damageProfile", StringComparison.Ordinal) && constant.Value == target) == true);
    }

    /// <summary>Checks that each board has armies: without them no match could begin there.</summary>
    private void CheckArmies(SyncPvpEventConfigDataDto matches, JToken at)
    {
        // Every board is paired with every rarity. A gap at any step of the lookup, or an id that
        // no battle set has, leads to a finding for that pair.
        foreach (string board in (matches.boards ?? []).Select(board => board.BoardId!))
            foreach (UnitRarity rarity in Enum.GetValues<UnitRarity>())
                if (matches.rulesetData?.Boosts_Infested?.battleSets?.GetValueOrDefault(board)?.GetValueOrDefault(rarity) is not { } id || _content.Config.battles.battleSets?.ContainsKey(id) != true)
                    _files.Report(at, $"nobody comes to the board '{board}' when {rarity} heroes fight");
    }

    /// <summary>
    /// A module without a type becomes "" and is filtered out, as are kinds that may be shown
    /// together. A kind can occur twice in the result if the family has two such modules.
    /// </summary>
    private static IEnumerable<string> GetSingleModules(LiveEventFamilyDto family) => family.modules.Select(module => (string?)module["type"] ?? "").Where(_single.Contains);

    /// <summary>Reports two events of one kind on the same day. Each pair is reported once, at the event that has to move.</summary>
    private void CheckCalendar()
    {
        // Keeps the pairs already reported, since two events usually overlap for several days. It
        // ignores the kind, so a pair that collides in two kinds is reported only for the first
        // one found.
        HashSet<(string, string)> told = [];
        // Walks days 364 to 727 instead of 0 to 363, so that events begun before the calendar
        // starts again can still be found on its early days.
        for (int day = DaysOfCalendar; day < 2 * DaysOfCalendar; day++)
        {
            // Looks at each day once, half a day after it begins, counted from FirstDay.
            var events = LiveEventDates.GetSeen(_content.Server, LiveEventDates.FirstDay.AddDays(day + 0.5)).SelectMany(it => GetSingleModules(it.Family).Select(kind => (Kind: kind, it.Name, it.Start)));
            foreach (var same in events.GroupBy(it => it.Kind).Where(it => it.Count() > 1))
            {
                // Sorted by start and then by name, so the result doesn't depend on the order of
                // the families. The last one is told to move; of three events only the first and
                // the last are named.
                var names = same.OrderBy(it => it.Start).ThenBy(it => it.Name, StringComparer.Ordinal).Select(it => it.Name).ToList();
                var (first, second) = (names[0], names[^1]);
                // Equal names mean that one event has two modules of this kind, which is no
                // collision between events.
                if (first != second && told.Add((first, second)))
                    _files.Report(_files.Server["liveEvents"]![second]!,
                        $"on day {day % DaysOfCalendar} '{first}' is there, too, and players see one {same.Key} at a time: move it, or name the one that waits in 'insteadOf'");
            }
        }
    }

    private void CheckModule(JToken module)
    {
        // The checks below depend on a known type, so an unknown one is reported and the module is
        // left at that.
        if (!Enum.TryParse((string?)module["type"], out LiveEventModuleType type) || type == LiveEventModuleType.Unknown)
        {
            _files.Report(module, $"there is no module '{module["type"]}'");
            return;
        }
        // The class that belongs to the type decides which form the module must have. Offers have
        // a class of their own, and the others are found by creating empty module data.
        RecordCheck.RunRecord(_files, module, type == LiveEventModuleType.OfferProduct ? typeof(OfferProductDto) : LiveEventComponentHelper.CreateModuleData(type).GetType(), "type");
        // A missing uuid doesn't match the pattern either and is reported.
        if ((string?)module["uuid"] is not ['@', ..] && type != LiveEventModuleType.OfferProduct) _files.Report(module, "its uuid must begin with '@', or two events would share it");
        // Only direct properties of config are searched, and their values are taken as names of
        // texts.
        foreach (JToken term in module.SelectTokens("config.*").Where(term => ((JProperty)term.Parent!).Name.EndsWith("LocaKey"))) CheckTerm((string?)term);
        // This path finds only the module's own ruleset, whereas those below that begin with '..'
        // search at any depth. A ruleset must be known and also playable.
        CheckNames(module, "ruleset", rules => Enum.TryParse(rules, out SyncPvpRuleSet known) && SyncPvpBattle.CanBePlayed(known), "battles by the rules");
        CheckNames(module, "..battleSetId", id => _content.Config.battles.battleSets?.ContainsKey(id) == true, "battles");
        CheckNames(module, "..progressRewardsConfigId", id => _content.Config.loot.tieredProgressRewards?.ContainsKey(new(id)) == true, "rewards");
        CheckNames(module, "..heroId", _units.lineup.ContainsKey, "heroes");
        CheckNames(module, "..featuredHeroes[*]", _units.lineup.ContainsKey, "heroes");
        foreach (JToken enemy in module.SelectTokens("..enemies[*]").Concat(module.SelectTokens("..enemyMow"))) CheckEnemy(enemy.ToString(), enemy);
        // Entries of 'rewards' can be objects; only plain values are read as rewards.
        foreach (JToken reward in module.SelectTokens("..rewardId").Concat(module.SelectTokens("..rewards[*]")))
            if (reward is JValue) CheckRewardOrChest(reward);
    }

    /// <summary>
    /// Checks the names that exist. A path that finds nothing yields no finding, so a module may
    /// leave the name out.
    /// </summary>
    private void CheckNames(JToken place, string path, Func<string, bool> isThere, string kind)
    {
        foreach (JToken name in place.SelectTokens(path))
            if (!isThere(name.ToString())) _files.Report(name, $"there are no {kind} '{name}'");
    }

    private void CheckRewardOrChest(JToken? reward)
    {
        // A missing or empty reward is allowed and a chest's id is accepted as it is. Anything
        // else has to pass CheckRewards.
        if (reward != null && reward.ToString() != "" && !_content.Config.loot.chests.ContainsKey(reward.ToString())) CheckRewards(reward);
    }
}
