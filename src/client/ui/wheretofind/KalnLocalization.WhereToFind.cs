/*
 * Chooses the texts that tell the player where a thing can be found, and fills in their
 * parameters. The methods of Ui turn a kind of resource, an event or a quest into the key for one
 * place; several pass NotLocalized when the place has no words for it, and the widget of a place
 * hides a description with that term. MissionQuickLinks builds a title and a description from one
 * link name, after the quest task and the place have given their parameters. Loot finds the name
 * of a drop table.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Places where something can be found
public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <summary>
        /// The tests run from top to bottom and the first match wins. A category that is neither
        /// shards, ability token nor ascension orb ends at NotLocalized.
        /// </summary>
        public static void LootLocation_SummoningPortal_Description(Localize label, ResourceCategory resourceCategory) => label.Show(
            resourceCategory == ResourceCategory.Shards ? "UI/LootLocation_SummoningPortal_Shards_Description"
            : resourceCategory.IsAbilityToken() ? "UI/LootLocation_SummoningPortal_AbilityToken_Description"
            : resourceCategory.IsHeroAscensionOrb() ? "UI/LootLocation_SummoningPortal_HeroAscensionOrb_Description" : NotLocalized);

        /// <param name="grandAlliance">The waves of one only.</param>
        public static void LootLocation_Waves_Description(Localize label, ResourceCategory resourceCategory, string? grandAlliance)
        {
            // The alliance matters only for ability tokens: shards have one text whether or not it
            // is given. With an alliance the text names its track through TRACK_NAME, without one
            // the general text is used.
            if (resourceCategory == ResourceCategory.Shards) label.Show("UI/LootLocation_Waves_Shards_Description");
            else if (!resourceCategory.IsAbilityToken()) label.Show(NotLocalized);
            else if (grandAlliance == null) label.Show("UI/LootLocation_Waves_AbilityToken_Description");
            else label.Show("UI/LootLocation_Waves_AbilityToken_Track_Description", ("TRACK_NAME", WavesTrackTerm(grandAlliance)));
        }

        /// <summary>
        /// The resource type is looked at only within Global, where gold alone has a text. A null
        /// type or another global resource falls through to NotLocalized.
        /// </summary>
        public static void LootLocation_TreasureBeach_Description(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType) => label.Show(resourceCategory switch
        {
            ResourceCategory.Shards => "UI/LootLocation_TreasureBeachGameMode_Shards_Description",
            ResourceCategory.ItemAscensionResource => "UI/LootLocation_TreasureBeachGameMode_ForgeTokens_Description",
            ResourceCategory.Global when resourceType == ResourceType.gold => "UI/LootLocation_TreasureBeachGameMode_Gold_Description",
            _ => NotLocalized,
        });

        public static void LootLocation_GuildBoss_Description(Localize label, ResourceCategory resourceCategory, ResourceType? resourceType)
        {
            // That a boss gives the coins of the guild needs no words.
            if (resourceCategory == ResourceCategory.Global && resourceType == ResourceType.guildCredits) label.SetRawText("");
            else
                label.Show(
                    resourceCategory == ResourceCategory.Shards ? "UI/LootLocation_GuildBoss_Shards_Description"
                    : resourceCategory.IsHeroAscensionOrb() ? "UI/LootLocation_GuildBoss_HeroAscensionOrb_Description" : NotLocalized);
        }

        /// <summary>The arena gives only these.</summary>
        public static void LootLocation_Pvp_Description(Localize label, ResourceCategory resourceCategory)
        {
            // A category other than these two writes nothing, so the label keeps the words it had.
            if (resourceCategory == ResourceCategory.Shards) label.Show("UI/LootLocation_Pvp_Shards_Description");
            else if (resourceCategory.IsHeroAscensionOrb()) label.Show("UI/LootLocation_Pvp_HeroAscensionOrb_Description");
        }

        /// <summary>
        /// The name of the event goes in as a term looked up by its theme, and both texts take it
        /// as HSE_NAME.
        /// </summary>
        public static void LootLocation_HomeScreenEvent_Description(Localize label, bool isTeaser, string theme) => label.Show(
            isTeaser ? "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Teaser_HSE" : "UI/SpecialSummoningPortal_WhereToFind_SubHeader_Active_HSE", ("HSE_NAME", HomeScreenEvents.GetNameTerm(theme)));

        /// <summary>
        /// Two switches give four keys. A teaser with a featured unit, for example, ends in
        /// SubHeader_Teaser_Featured, and an active event without one in SubHeader_Active. A new
        /// state needs a text for each of its combinations.
        /// </summary>
        public static void LootLocation_SummoningPortalEvent_Description(Localize label, bool isTeaser, bool isFeaturedUnit) =>
            label.Show($"UI/SpecialSummoningPortal_WhereToFind_SubHeader_{(isTeaser ? "Teaser" : "Active")}{(isFeaturedUnit ? "_Featured" : "")}");

        /// <summary>
        /// The campaign's name is translated here, before it goes into the sentence. Its key joins
        /// type and id, so both must match the spelling of the Campaigns texts.
        /// </summary>
        public static void LootLocation_Campaign_NotReached_Flyout(Localize label, CampaignType campaignType, string campaignId) =>
            label.Show("UI/LootLocation_Campaign_NotReached", ("CAMPAIGN_NAME", Translate($"Campaigns/{campaignType}_{campaignId}_name")));

        /// <param name="questModel">None when no single quest is meant.</param>
        public static void LootLocation_Quests_Shards_Description(Localize label, WhereToFindQuestLocation location, IQuestModel? questModel)
        {
            // These two locations can mean one particular quest, whose own text is then shown. The
            // others get a key made from the name of the enum member, so renaming a member changes
            // the key. A number without a member is ignored, as it would give a key with a bare
            // number in it.
            if (location is WhereToFindQuestLocation.RegularQuest or WhereToFindQuestLocation.BattlePassQuest)
            {
                if (questModel == null) label.Show("UI/LootLocation_Quests_Description");
                else QuestScreen_QuestLocalization(label, questModel);
            }
            else if (Enum.IsDefined(location)) label.Show($"UI/LootLocation_Quests_{location}_Description");
        }
    }

    public static partial class MissionQuickLinks
    {
        public static void CampaignBattles_Latest(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("campaignBattles_latest", title, description, widgetData);
        public static void CampaignBattles_Easy(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("campaignBattles_easy", title, description, widgetData);
        public static void RaidBattles_Upgrades(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("raidBattles_upgrades", title, description, widgetData);
        public static void RaidBattles_Shards(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("raidBattles_shards", title, description, widgetData);
        public static void LinearHeroEventLocation(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("linearHeroEvent", title, description, widgetData);
        public static void HeroDetailScreenOfSpecificHero(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("characterProfile", title, description, widgetData);

        /// <summary>
        /// For a caller that has only the id of a hero and no widget data. Show then skips
        /// SetParameters, so the hero's name must be set here, and only the title gets it.
        /// </summary>
        public static void HeroDetailScreenOfSpecificHero(Localize title, Localize description, string unitId)
        {
            title.SetParameter("HERO_NAME", Units.UnitShortNameTerm(unitId));
            Show("characterProfile", title, description);
        }

        public static void LegendaryEventLocation(Localize title, Localize description)
        {
            // The inner call replaces the token first, and the outer one then works on its result.
            // Title and description share the finished text as EVENT_HERO.
            var hero = LegendaryEventLocalizationParameterManager.ReplaceParametersManually(HeroReleaseEventLocalizationParameterManager.ReplaceParametersManually("{[G_HRE_HERO_NAME]}"));
            title.SetParameter("EVENT_HERO", hero);
            description.SetParameter("EVENT_HERO", hero);
            title.Term = "MissionQuickLinks/link_legendaryEvent_title";
            description.Term = "MissionQuickLinks/link_legendaryEven_description";
        }

        /// <summary>What the place is about, and how far the quest is that led here.</summary>
        public static void SetParameters(Localize title, Localize description, WhereToFindLocationWidgetData widgetData)
        {
            // Both labels get the same parameters, since either text may use them. Outside quests
            // there is no task, and only those of the place are set.
            foreach (var label in (ReadOnlySpan<Localize>)[title, description])
            {
                if (widgetData.QuestTask is { } task) SetTaskParameters(label, task);
                SetDataParameters(label, widgetData.WhereToFindData);
            }
        }

        public static void SetTaskParameters(Localize label, QuestTask questTask) =>
            Ui.QuestScreen_SetParameters(label, questTask.CurrentProgress(), questTask.MaxProgress(), questTask.TaskParameters());

        public static void SetDataParameters(Localize label, WhereToFindData? whereToFindData)
        {
            // A place whose source has no case here, or data that is null, sets nothing. A new
            // link text with a parameter needs its case in this switch.
            switch (whereToFindData?.Source())
            {
                case WhereToFind_CampaignBattleLocation_Data { Location: var battle }:
                    // Battles are counted from zero in the data but from one for the player:
                    // LocationIndex 0 is shown as 1.
                    label.SetParameter("INDEX", $"{battle.LocationIndex + 1}").SetParameter("CAMPAIGN_TITLE", Ui.CampaignTitleTerm(battle.CampaignId, battle.CampaignType));
                    break;
                // Without a hero id the guard fails, no other case fits, and EVENT_HERO stays
                // unset.
                case WhereToFind_LinearHeroEventLocation_Data { LinearHeroEventProgression: var linearEvent } when linearEvent.GetHeroId() is { } hero:
                    label.SetParameter("EVENT_HERO", Units.UnitShortNameTerm(hero));
                    break;
                case WhereToFind_HeroDetailScreenOfSpecificHero_Data it: label.SetParameter("HERO_NAME", Units.UnitShortNameTerm(it.UnitId)); break;
            }
        }

        private static void Show(string link, Localize title, Localize description, WhereToFindLocationWidgetData? widgetData = null)
        {
            // Parameters go in before the terms, so that they are in place when the texts that use
            // them are chosen. The link raidBattles_shards gives
            // MissionQuickLinks/link_raidBattles_shards_title and the same with _description.
            if (widgetData != null) SetParameters(title, description, widgetData);
            (title.Term, description.Term) = ($"MissionQuickLinks/link_{link}_title", $"MissionQuickLinks/link_{link}_description");
        }
    }

    public static partial class Loot
    {
        /// <summary>
        /// Missing loot progression, a null key and an empty key all end at the fallback, so table
        /// abc becomes Loot/abc.
        /// </summary>
        public static string DropTableNameTerm(string dropTableId) => _lootProgression?.GetDropTableLocaKey(dropTableId) is { Length: > 0 } term ? term : $"Loot/{dropTableId}";
    }
}
