/*
 * Looks for campaigns, quest groups, rewards, shelves and ranks that the program asks for by fixed
 * names, and for tutorials and abilities that the content itself names. CheckNamed first hands its
 * conditions to the local function Need, then walks the JSON trees for ids and looks each one up
 * in the typed configuration. Run calls it after CheckParts, while RunOverDelivered leaves it out,
 * so content from a host is not held to these names.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>Paths of fields that name tutorials, besides all fields that end in "tutorialId".</summary>
    private static readonly string[] _lessonIds = ["globalValues.tutorial.*", "globalValues.guildWarsTutorialIds.*", "globalValues.moweTutorialIds.*"];

    /// <summary>Checks names that only the code asks for. If one is missing, nothing fails, but players never meet the thing.</summary>
    private void CheckNamed()
    {
        var config = _content.Config;
        Need(config.battles.campaigns.GetCampaign(CampaignType.Mirror, WhereToFindUtil.FirstMirrorCampaign) != null, "battles", $"there is no mirror campaign '{WhereToFindUtil.FirstMirrorCampaign}', to which quests lead");
        foreach (var group in (string[])[LocalQuests.Group, LocalQuests.ListGroup]) Need(config.quests.groups?.ContainsKey(group) == true, "quests", $"there is no group '{group}', of which players get quests");
        Need(config.loot.tieredProgressRewards?.ContainsKey(SummoningProgressData.ConfigId) == true, "loot", $"there are no rewards '{SummoningProgressData.ConfigId}', which summons open");
        foreach (var place in ShopPlaces.Shops) Need(config.shop.shopSectionConfigs?.Exists(it => it.Placement == place) == true, "shop.shopSectionConfigs", $"there are no shelves at '{place}', where a shop looks for them");
        // The places are gathered from the modules of all live events, so one module anywhere is
        // enough for a place to count as served.
        var offers = _files.Server.SelectTokens("liveEvents.*.modules[*].displayLocation").Select(it => (string?)it).ToHashSet();
        foreach (var place in ShopPlaces.Events) Need(offers.Contains(place), "shop.productViewConfigs", $"no event has offers at '{place}', where its page looks for them");
        foreach (var rarity in Enum.GetValues<UnitRarity>())
            Need(config.globalValues.syncPvpMinRankForRarity?.ContainsKey(rarity) == true, "globalValues", $"live matches need a rank for '{rarity}' in 'syncPvpMinRankForRarity'");
        // Trailing digits 1 and 2 are cut off before the comparison, so 'tutorialId2' counts as
        // well. An id may also belong to a dialogue, and empty ids are passed over.
        foreach (var lesson in _lessonIds.SelectMany(path => _files.Game.SelectTokens(path)).Concat(_files.Game.Descendants().Concat(_files.Server.Descendants()).OfType<JProperty>()
            .Where(it => it.Name.TrimEnd('1', '2').EndsWith("tutorialId", StringComparison.OrdinalIgnoreCase)).Select(it => it.Value)))
            if ((string?)lesson is { Length: > 0 } id && _content.Tutorials[id] is null && !config.dialogues.ContainsKey(id)) _files.Report(lesson, $"there is no tutorial '{id}'");
        // Abilities that are only built into the game have no variants.
        var builtIn = BuiltInAbilities.CreatePassive(config.globalValues);
        // An id without an entry in the abilities passes only if it parses as a triggered ability
        // that CreatePassive has returned.
        foreach (var ability in _files.Game.Descendants().Concat(_files.Server.Descendants()).OfType<JProperty>().Where(it => it.Name == "abilityId").Select(it => it.Value))
            if ((string?)ability is { Length: > 0 } id && !_units.abilities.ContainsKey(id) && !(Enum.TryParse(id, out TriggeredAbilityType type) && builtIn.ContainsKey(type)))
                _files.Report(ability, $"there is no ability '{id}'");

        void Need(bool isThere, string part, string fault)
        {
            // The part is a JSON path. If nothing is there, the finding is put at the root of the
            // game's file instead.
            if (!isThere) _files.Report(_files.Game.SelectToken(part) ?? _files.Game, fault);
        }
    }
}
