/*
 * Asks the game where the player can find resources, heroes, items and upgrades, and which places
 * are linked to quests, and writes the answers that have changed into the diary. LookForPlaces
 * runs once a round: Seek puts rewards to whereToFindUtil and TellQuests puts quest tasks to the
 * quest links, and both hand their lists of places to Tell. Tell turns the places into text with
 * Describe, compares that with _answers, and passes what differs to Check. The other diary steps
 * use _answers too, so the keys here begin with "place of" to keep them apart.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln.Tests;

/// <summary>Now and then the player looks for what heroes need, and for places where quests can be done.</summary>
public sealed partial class ProgressDiaryTests
{
    /// <summary>Of those of which there are many.</summary>
    private const int OneOf = 5;

    private void LookForPlaces(int round)
    {
        var config = _content.Config;
        // A Global category goes into the question but is left out of the entry's name, so that
        // gold is told as gold alone.
        Seek("resources", Enum.GetValues<ResourceType>().Select(it => (it.ToConfigString(), (ResourceCategory?)ResourceCategory.Global)));
        // Two ids of each category are enough, the first ones in ordinal order among those that
        // the player's progression returns.
        Seek("other resources", Enum.GetValues<ResourceCategory>().Where(it => it is not (ResourceCategory.Unknown or ResourceCategory.Global))
            .SelectMany(it => P.resourceProgression.GetAllAmountsOfCategory(it).Keys.Order(StringComparer.Ordinal).Take(2).Select(id => (id, (ResourceCategory?)it))));
        Seek("heroes", Some(config.units.lineup.Keys).Select(it => (it, (ResourceCategory?)ResourceCategory.Shards)));
        Seek("items", Some(config.items.Keys.Select(it => it.GetStringValue()!)).Select(it => (it, (ResourceCategory?)null)));
        Seek("upgrades", Some(config.upgrades.Keys).Select(it => (it, (ResourceCategory?)null)));

        QuestQuickLinksWidgetUtil links = new(P.whereToFindUtil, P.LinearHeroEventProgression, P.WavesProgression, P.TimeSource, P.LegendaryEventProgression, new NullLogger(), P.FeatureUnlocker, P.SyncPvpProgression,
            P.guildBossProgression, P.TreasureBeachProgression, P.UnitProgression, P.playerProgression);
        // Tasks as the configured quests set them, with their real parameters. Content without
        // quest groups gives an empty list here.
        var known = (config.quests.groups ?? []).Values.SelectMany(it => it.quests).SelectMany(it => QuestData.Create(it).tasks).Select(it => (it.type, it.taskParameters));
        var modes = Enum.GetValues<GameMode>().Select(it => (QuestTaskType.PlayBattlesInGameMode, (TaskParametersDto?)new() { gameMode = it }));
        // The order matters where two tasks have the same text, because Tell keeps the first and
        // drops the others.
        TellQuests("quests", known.Concat(modes).Concat(Enum.GetValues<QuestTaskType>().Select(it => (it, (TaskParametersDto?)null))));
        // Others may be written at any time.
        foreach (var (mission, people, trait) in ((string, string, UnitTrait)[])[("Guild", "Vharrids", UnitTrait.Tharix), ("Normal", "Grukks", UnitTrait.Chaos), ("BattlePass", "Sarmanites", UnitTrait.Dominion)])
            TellQuests($"quests of {people}", Enum.GetValues<QuestTaskType>().Select(it => (it, (TaskParametersDto?)new()
            {
                // All types in this list get the same parameters, so the entry names just the
                // type, and the kind, which holds the people's name, keeps the three lists apart
                // in _answers.
                missionType = mission, factionId = people, factionTrait = trait, trait = trait, heroId = "sarmaVessant", unitId = "skorrNpc1TutWarrior", gameMode = GameMode.Waves, gameModeTrack = $"{trait}",
                gameModes = [GameMode.Campaign, GameMode.TreasureBeach], campaignType = CampaignType.Standard, campaignId = "campaign1",
            })), tellsParameters: false);

        // Null and default parameters are left out of the text. A task without parameters
        // serializes as "null", which is removed and trimmed away, so that the type alone remains.
        void TellQuests(string kind, IEnumerable<(QuestTaskType, TaskParametersDto?)> tasks, bool tellsParameters = true) => Tell(kind, tasks
            .Select(it => (!tellsParameters ? $"{it.Item1}" : $"{it.Item1} {JsonConvert.SerializeObject(it.Item2, new JsonSerializerSettings { NullValueHandling = NullValueHandling.Ignore, DefaultValueHandling = DefaultValueHandling.Ignore }).Replace("null", "", StringComparison.Ordinal)}".Trim(),
                links.GetWidgetData(new(0, 1, "", it.Item1, it.Item2, null)))));

        // Sorting first makes the choice independent of the order in the content. Of twelve ids it
        // takes those at positions 0, 5 and 10.
        static IEnumerable<string> Some(IEnumerable<string> all) => all.Order(StringComparer.Ordinal).Where((_, i) => i % OneOf == 0);

        void Seek(string kind, IEnumerable<(string Id, ResourceCategory? Category)> rewards) => Tell(kind, rewards.Select(it =>
        {
            List<WhereToFindData> places = [];
            // The places are added to the list that is handed in, so each reward needs a new one.
            P.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, it.Id, it.Category, null);
            return ($"{it.Id}{(it.Category is { } category and not ResourceCategory.Global ? $" {category}" : "")}", places);
        }));

        // Each is told again only where something has changed.
        void Tell(string kind, IEnumerable<(string Sought, List<WhereToFindData> Places)> all)
        {
            List<string> entries = [];
            foreach (var (sought, places) in all.DistinctBy(it => it.Sought))
            {
                var text = string.Join(", ", places.Select(Describe));
                // An unknown answer counts as empty, so what can be found nowhere is not mentioned
                // at first. Once places were told and then vanish, the empty text differs and is
                // told.
                if (text == _answers.GetValueOrDefault($"place of {kind} {sought}", "")) continue;
                // The whole text is remembered although the entry is cut, so a change behind the
                // cut counts as a change too.
                _answers[$"place of {kind} {sought}"] = text;
                entries.Add($"{sought}: {PlayerQuestions.Cut(text, LongestEntry)}");
            }
            if (entries.Count > 0) Check($"{round} places: {kind}", Take(entries, MostOfTable));
        }
    }

    private string Describe(WhereToFindData place)
    {
        var source = place.Source();
        // Battles are told by campaign and number, where index 0 becomes 1. For other sources the
        // public properties and then the fields are read by reflection: a TimeSpan of a day and a
        // half becomes "36 h", and values of types not listed here become empty and drop out.
        var details = source is WhereToFind_CampaignBattleLocation_Data { Location: var battle } ? $"{battle.CampaignType} {battle.CampaignId} {battle.LocationIndex + 1}{(battle.IsReached ? "" : " far")}{(battle.HasAttempts ? "" : " again tomorrow")}"
            : string.Join(' ', source.GetType().GetProperties().Select(it => it.GetValue(source)).Concat(source.GetType().GetFields().Select(it => it.GetValue(source)))
                .Select(it => it switch { TimeSpan time => $"{time.TotalHours:0} h", string or int or bool or Enum => $"{it}", _ => "" }).Where(it => it != ""));
        // WhereToFind_CampaignBattleLocation_Data is shortened to CampaignBattleLocation. A share
        // is told when it is below 100, as in "12.5%", and the last Replace closes the gap that
        // empty details leave.
        return $"{(place.IsUnlocked(P.FeatureUnlocker) ? "" : "locked ")}{source.GetType().Name.Replace("WhereToFind_", "", StringComparison.Ordinal).Replace("_Data", "", StringComparison.Ordinal)} {_questions.Clean(details)}{(place.Probability() is var share && share < 100 ? $" {share:0.##}%" : "")}".Replace("  ", " ", StringComparison.Ordinal);
    }
}
