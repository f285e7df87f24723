/*
 * Leads from a tester's scene name to a page of the gallery and a sheet on it. The table holds the
 * page's name and either the sheet's number or the name of one of its states, and several scenes
 * may share a sheet. Find resolves these texts against Gallery.Pages only when it is called, so
 * renaming a page or a state elsewhere compiles and then yields null here. The table ignores case
 * in scene names, and a name entered twice silently keeps the later place, because entries are set
 * through the indexer.
 */
namespace KalnClient;

/// <summary>Translates the names that testers use for scenes into pages of the gallery.</summary>
public static class TestScenes
{
    /// <summary>The page of each scene, with the name or the number of the sheet.</summary>
    private static readonly Dictionary<string, (string Page, string Sheet)> _scenes = new(StringComparer.OrdinalIgnoreCase)
    {
        // The frame of the game
        ["cheat_debug_list_live_events_section_test"] = ("developers", "Live events"), ["loading_popup_test"] = ("answers", "Waiting"), ["loading_screen_test"] = ("loading", "1"),
        ["meta_bottom_tabs_test"] = ("homescreen", "Rich"), ["meta_debug_menu"] = ("developers", "All"), ["meta_debug_settings_cheat_menu_test"] = ("developers", "All"),
        ["meta_download_screen"] = ("download", "Asked"), ["meta_home_screen_test"] = ("homescreen", "Rich"), ["guild_boss_assets_test"] = ("guildboss", "Boss"),
        // Battles
        ["battle_end_screen_test"] = ("end", "10"), ["info_bar_test"] = ("groundpanel", "1"), ["unit_info_bar_hud_test"] = ("abilitypanel", "1"),
        ["unit_HUD_battle_test"] = ("bars", "1"), ["treasure_beach_hud_test"] = ("modes", "4"),
        // The arena and live matches
        ["meta_pvp_battle_preview_popup_test"] = ("pvp", "Preview"), ["meta_pvp_hall_of_fame_popup_test"] = ("pvp", "Hall of fame"), ["meta_pvp_leaderboard_league_element_test"] = ("pvp", "Ranking"),
        ["meta_pvp_leaderboard_screen_test"] = ("pvp", "Ranking"), ["meta_pvp_screen_test"] = ("pvp", "Duels"), ["meta_pvp_season_end_popup_test"] = ("pvp", "A season won"),
        ["meta_raid_rewards_screen_test"] = ("battlestart", "Two raids for an upgrade"), ["sync_pvp_event_battle_preview_popup_test"] = ("livematch", "7"), ["sync_pvp_find_match_popup_test"] = ("livematch", "10"),
        ["sync_pvp_opening_sequence_test"] = ("livematch", "4"),
        // Heroes
        ["hero_progression_info_popup_test"] = ("celebrations", "Way"), ["meta_hero_collection_and_details_test"] = ("herocollection", "Grown"), ["meta_hero_collection_screen_test"] = ("herocollection", "New"),
        ["meta_hero_details_screen_test"] = ("herodetails", "New"), ["meta_promote_hero_sequence_test"] = ("herodetails", "Promoted"), ["power_level_up_sequence_screen_test"] = ("celebrations", "PowerLevel"),
        ["unit_hds_test"] = ("herodetails", "Grown"), ["unlock_and_evolve_and_ascend_unit_test"] = ("celebrations", "NewHero"), ["upgrade_ability_popup_test"] = ("herodetails", "Ability"),
        ["hero_unit_portrait_widget_test"] = ("heroparts", "1"), ["CleanHDS"] = ("photo", "Alone"),
        // Items and upgrades
        ["item_burning_popup_test"] = ("items", "Burn"), ["meta_equip_item"] = ("items", "FullChoice"), ["meta_hero_details_item_burning_panel_test"] = ("items", "Burn"),
        ["meta_hero_details_item_equipment_popup_test"] = ("items", "Better"), ["meta_inventory_screen_test"] = ("items", "Inventory"), ["meta_item_ascension_screen"] = ("items", "Choose"),
        ["meta_item_upgrade_popup_test"] = ("items", "Forge"), ["craft_resources_popup_test"] = ("wheretofind", "Craft"), ["craftable_upgrades_popup_test"] = ("upgrades", "Tree"),
        ["meta_apply_unit_upgrade_popup_test"] = ("upgrades", "Ready"),
        // Goods
        ["meta_elder_shop_test"] = ("shopscreen", "Selling many shards"), ["meta_interstitial_popup_test"] = ("shopscreen", "Three new offers"), ["meta_offer_carousel_test"] = ("homescreen", "An offer and a new hero"),
        ["meta_shop_confirm_purchase_popups_test"] = ("shopscreen", "An upgrade"), ["meta_shop_offer_screen_test"] = ("shopscreen", "Offers of events"),
        ["meta_shop_screen_test"] = ("shopscreen", "New"), ["meta_chest_test"] = ("chestscreen", "Falls"), ["meta_reward_summary_popup_test"] = ("portal", "All"), ["meta_shop_summon_test"] = ("portal", "Gate"),
        ["summoning_portal_loading_popup_test"] = ("answers", "Summon without an answer"), ["drop_table_popup_test"] = ("portal", "Chances"), ["meta_chest_widget_test"] = ("rewards", "Chests and chances"),
        ["meta_draft_rewards_screen_test"] = ("chestscreen", "Choice"), ["meta_resources_bar_test"] = ("homescreen", "Rich"), ["meta_where_to_find_resource_popup_test"] = ("wheretofind", "Shards"),
        ["not_enough_resources_popup_test"] = ("shopscreen", "No gold"), ["reward_widget_test"] = ("rewards", "Kinds"),
        // Progress
        ["honor_your_heroes_popup_test"] = ("answers", "Honoured"), ["meta_battle_pass_screen_test"] = ("battlepassscreen", "Climbing"), ["meta_season_rewards_popup_test"] = ("seasonrewards", "A season of the arena"),
        ["milestone_rewards_popup_test"] = ("seasonrewards", "Forty milestones"), ["campaign_screen_test"] = ("campaignscreen", "Midway"), ["campaign_unlocked_popup_test"] = ("campaignscreen", "A campaign opens"),
        ["meta_battle_preview_popup_test"] = ("battlestart", "A boss, and raids"), ["meta_game_mode_screen_test"] = ("gamemodes", "Midway"), ["meta_quests_test"] = ("questscreen", "New"),
        ["quest_quick_links_popup_test"] = ("questscreen", "Links"), ["meta_achievements_screen_test"] = ("achievementscreen", "Rich"), ["meta_inbox_screen_test"] = ("inboxscreen", "Full"),
        // Guilds
        ["guild_level_inspect_popup_test"] = ("guild", "Levels"), ["guild_level_up_sequence_screen_test"] = ("guild", "LevelUp"), ["meta_guild_chat_screen_test"] = ("guild", "Chat"),
        ["meta_guild_country_picker_popup_test"] = ("countries", "Own"), ["meta_guild_details_popup_test"] = ("guild", "Other"), ["meta_guild_emblem_picker_popup_test"] = ("countries", "Emblem"),
        ["meta_guild_screen_test"] = ("guild", "Members"), ["guild__community_rewards__popup_test"] = ("guild", "Gifts"), ["guild_boss_battle_preview_popup_test"] = ("guildboss", "Briefing"), ["guild_wars_screen_test"] = ("guildwar", "War"),
        ["meta_guild_boss_game_mode_button_test"] = ("gamemodes", "Events"), ["meta_guild_boss_reward_popup_test"] = ("guildboss", "Reward"), ["meta_guild_boss_screen_test"] = ("guildboss", "Boss"),
        ["meta_guild_boss_season_end_reward_popup_test"] = ("guildboss", "SeasonEnd"),
        // Events and modes
        ["HRE_EndOfWeekRewardPopup_test"] = ("seasons", "A week is over"), ["MachinesOfWarEventApplyEnhancementPopup_Test"] = ("machinesmap", "A gift for the fallen"),
        ["live_event_interstitial_popup_test"] = ("eventpopups", "Another one"), ["live_event_popup_test"] = ("eventpopups", "Gold"), ["meta_LinearHeroEvent_screen_test"] = ("heroevents", "Road, halfway"),
        ["linear_hero_event__battle_preview_popup_test"] = ("heroevents", "Before a battle on the road"), ["meta_hero_release_event_screen_test"] = ("seasons", "New hero, much has happened"), ["meta_legendary_event_battle_preview_popup_test"] = ("heroevents", "Before a battle for the legend"),
        ["meta_legendary_event_screen_test"] = ("heroevents", "Legend"), ["relevant_live_events_widget_test"] = ("gamemodes", "Events"), ["meta_treasure_beach_screen_test"] = ("tracks", "Beach"),
        ["meta_waves_battle_preview_popup_test"] = ("tracks", "Before the waves"), ["meta_waves_screen_test"] = ("tracks", "The waves' chest is full"), ["treasure_beach_battle_preview_popup_test"] = ("tracks", "Before a chest that has been fought for"),
        ["treasure_beach_loot_bag_popup_test"] = ("tracks", "What the beach has brought"),
        // Popups, notices and explanations
        ["generic_message_popup_test"] = ("messagepopups", "Two ways"), ["meta_player_profile_popup_test"] = ("profile", "Own"), ["meta_right_to_be_forgotten_delete_user_screen_test"] = ("settings", "Being deleted"),
        ["meta_terms_of_service_popup_test"] = ("settings", "Terms"), ["notification_view_test"] = ("notices", "Quest"), ["player_referral_interstitial_popup_test"] = ("referral", "Invitation"),
        ["player_referral_popup_test"] = ("referral", "Friends"), ["pre_consent_popup_test"] = ("settings", "Before the system asks"), ["progress_bars_test"] = ("smallwidgets", "1"), ["rate_us_popup_test"] = ("settings", "Rate"),
        ["report_battle_issue_popup_test"] = ("settings", "Report of a battle"), ["tooltip_positioning_test"] = ("tooltips", "Where one taps"), ["tooltips_test"] = ("tooltips", "Shapes"), ["ClickableTextLinkTest"] = ("tooltips", "Links and their ids"), ["tutorial_dialogue_test"] = ("tutorials", "Talk"),
    };

    /// <summary>
    /// The names come as they are written in the table, in no promised order. They are not checked
    /// against the gallery, so a name listed here can still give null in Find when its page or
    /// state is missing.
    /// </summary>
    public static IEnumerable<string> Names => _scenes.Keys;

    /// <returns>The page and the number of the sheet, counted from 1; null for an unknown name.</returns>
    public static (string Page, int Sheet)? Find(string scene)
    {
        // The scene's name is matched without regard to case, but the page's name must match
        // exactly. META_QUESTS_TEST therefore finds its entry, while a page called QuestScreen
        // would not be found for questscreen. The first page with the name wins. The order of the
        // two tests matters, as place is only filled once the table knows the scene. A null scene
        // throws in TryGetValue instead of returning null.
        if (!_scenes.TryGetValue(scene, out var place) || Gallery.Pages.FirstOrDefault(it => it.Name == place.Page) is not { } page) return null;
        // A number is returned as it stands, without a look at how many sheets the page has, so
        // the table itself has to keep it in range and count from 1. This works for any kind of
        // page: battle_end_screen_test gives page end and sheet 10. As numbers are tried first, a
        // state whose name is itself a number cannot be reached by that name.
        if (int.TryParse(place.Sheet, out var number)) return (place.Page, number);
        // Only a MenuPage has named states. For another page the cast gives null and the result
        // becomes -1, the same value that IndexOf gives for an unknown name, so both failures meet
        // in one check. The comparison is exact, including case and punctuation, and the first of
        // two equal names is taken.
        var sheet = (page as MenuPage)?.StateNames.ToList().IndexOf(place.Sheet) ?? -1;
        // The check has to come before the addition, or a missing state would turn into sheet 0.
        // IndexOf counts from 0 and the sheets from 1, so a state found at index 1 is returned as
        // sheet 2.
        return sheet < 0 ? null : (place.Page, sheet + 1);
    }
}
