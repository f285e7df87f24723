/*
 * Writes the title and description of the links that lead a player to a place in the game. Places
 * without details get two fixed terms, while those with details go through the private Show, which
 * sets the parameters from the widget data and then builds both terms from one link name.
 * SetParameters draws on two sources: the progress of a quest task, if there is one, and the kind
 * of place. Both labels receive the same values from it, so either text can use them.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class MissionQuickLinks
    {
        public static void PlayGuildBossLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_guildBoss_title");
            description.Show("MissionQuickLinks/link_guildBoss_description");
        }

        public static void PlayWavesLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_waves_title");
            description.Show("MissionQuickLinks/link_waves_description");
        }

        public static void PlayTreasureBeachLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_treasureBeach_title");
            description.Show("MissionQuickLinks/link_treasureBeach_description");
        }

        public static void PlayPvpLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_arenaPvP_title");
            description.Show("MissionQuickLinks/link_arenaPvP_description");
        }

        public static void SyncPvpEventLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_syncPvp_title");
            description.Show("MissionQuickLinks/link_syncPvp_description");
        }

        public static void HeroDetailScreenOverview(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_characterScreen_title");
            description.Show("MissionQuickLinks/link_characterScreen_description");
        }

        public static void GuildScreen(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_guildScreen_title");
            description.Show("MissionQuickLinks/link_guildScreen_description");
        }

        /// <summary>
        /// The string is the middle of both keys: "campaignBattles_latest" becomes
        /// "MissionQuickLinks/link_campaignBattles_latest_title" and the same with "_description".
        /// Changing it therefore needs new translations for both.
        /// </summary>
        public static void CampaignBattles_Latest(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("campaignBattles_latest", title, description, widgetData);
        public static void CampaignBattles_Easy(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("campaignBattles_easy", title, description, widgetData);
        public static void CampaignBattles_Other(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("campaignBattles_other", title, description, widgetData);
        public static void RaidBattles_Upgrades(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("raidBattles_upgrades", title, description, widgetData);
        public static void RaidBattles_Shards(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("raidBattles_shards", title, description, widgetData);
        public static void LinearHeroEventLocation(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("linearHeroEvent", title, description, widgetData);
        public static void HeroDetailScreenOfSpecificHero(Localize title, Localize description, WhereToFindLocationWidgetData widgetData) => Show("characterProfile", title, description, widgetData);

        /// <summary>
        /// For callers that have a bare unit id and no widget data. Show is then called without
        /// data and skips SetParameters, so HERO_NAME has to be put on the title here first.
        /// </summary>
        public static void HeroDetailScreenOfSpecificHero(Localize title, Localize description, string unitId)
        {
            title.SetParameter("HERO_NAME", Units.UnitShortNameTerm(unitId));
            Show("characterProfile", title, description);
        }

        public static void LegendaryEventLocation(Localize title, Localize description)
        {
            // The inner call gets the first go at the placeholder, and whatever it returns is
            // handed to the legendary event's manager. The braces are plain characters in this
            // string, not interpolation.
            var hero = LegendaryEventLocalizationParameterManager.ReplaceParametersManually(HeroReleaseEventLocalizationParameterManager.ReplaceParametersManually("{[G_HRE_HERO_NAME]}"));
            // The finished name goes onto both labels before either term is assigned, the same
            // order that Show keeps.
            title.SetParameter("EVENT_HERO", hero);
            description.SetParameter("EVENT_HERO", hero);
            title.Term = "MissionQuickLinks/link_legendaryEvent_title";
            description.Term = "MissionQuickLinks/link_legendaryEven_description";
        }

        /// <summary>Sets the parameters for the place, and for the progress of the quest that leads there.</summary>
        public static void SetParameters(Localize title, Localize description, WhereToFindLocationWidgetData widgetData)
        {
            foreach (var label in (ReadOnlySpan<Localize>)[title, description])
            {
                // A link without a quest task skips the progress values and still gets those of
                // the place.
                if (widgetData.QuestTask is { } task) SetTaskParameters(label, task);
                SetDataParameters(label, widgetData.WhereToFindData);
            }
        }

        /// <summary>
        /// Hands over the current and the greatest progress along with the task's own parameters;
        /// the wording of quests is left to the quest screen's method, so the two stay alike.
        /// </summary>
        public static void SetTaskParameters(Localize label, QuestTask questTask) =>
            Ui.QuestScreen_SetParameters(label, questTask.CurrentProgress(), questTask.MaxProgress(), questTask.TaskParameters());

        public static void SetDataParameters(Localize label, WhereToFindData? whereToFindData)
        {
            // Null data, a null source or a kind of place not listed matches no case, and the
            // label then gets no parameter from here. A new kind whose text has placeholders needs
            // its own case.
            switch (whereToFindData?.Source())
            {
                case WhereToFind_CampaignBattleLocation_Data { Location: var battle }:
                    // LocationIndex counts from zero and the text from one, so the first battle,
                    // index 0, is shown as 1.
                    label.SetParameter("INDEX", $"{battle.LocationIndex + 1}").SetParameter("CAMPAIGN_TITLE", Ui.CampaignTitleTerm(battle.CampaignId, battle.CampaignType));
                    break;
                // The guard also unwraps the hero id; when the progression has none, the case
                // doesn't match and EVENT_HERO is left unset.
                case WhereToFind_LinearHeroEventLocation_Data { LinearHeroEventProgression: var linearEvent } when linearEvent.GetHeroId() is { } hero:
                    label.SetParameter("EVENT_HERO", Units.UnitShortNameTerm(hero));
                    break;
                case WhereToFind_HeroDetailScreenOfSpecificHero_Data it: label.SetParameter("HERO_NAME", Units.UnitShortNameTerm(it.UnitId)); break;
            }
        }

        /// <summary>
        /// Parameters come before the terms, so that they are in place when the labels receive
        /// their new text.
        /// </summary>
        private static void Show(string link, Localize title, Localize description, WhereToFindLocationWidgetData? widgetData = null)
        {
            if (widgetData != null) SetParameters(title, description, widgetData);
            (title.Term, description.Term) = ($"MissionQuickLinks/link_{link}_title", $"MissionQuickLinks/link_{link}_description");
        }
    }
}
