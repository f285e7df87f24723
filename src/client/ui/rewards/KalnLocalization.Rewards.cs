/*
 * Picks the localization terms, and the values put into them, for loot, rewards, event points,
 * delayed rewards and arena seasons. Some methods only return a term, while others hand it to a
 * Localize label together with named parameters. Many terms are put together from enum names or
 * ids, so renaming one of those also changes which text is looked up. Where several sources could
 * name the same thing, the most specific is tried first and a general term comes last. The methods
 * keep no state and depend only on their arguments and the loaded terms.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A new value also needs a case in Pvp_EndOfSeasonPopup_LeagueChangeText, which throws for values
/// it does not know.
/// </summary>
public enum PvpLeagueChange { up, down, stay, missed }

// What rewards are called, how much there is of them, and what they are given for
public static partial class KalnLocalization
{
    public static partial class Loot
    {
        /// <param name="amount">So many draws can have a name of their own: nobody may take five upgrades for one.</param>
        public static string DropTableNameTerm(string dropTableId, UserProgression? player, int amount = 1)
        {
            // The key that the player's loot progression gives for the table comes first, then a
            // term with the full id, then the id without its trailing digits. If Loot/Armor12 has
            // no term, the name is Loot/Armor; that last form is returned without checking that it
            // exists.
            var one = NameTermOfOne(dropTableId, player);
            // The plural is optional: without a term ending in _Many, several draws keep the name
            // of one.
            return amount > 1 && Terms.Has($"{one}_Many") ? $"{one}_Many" : one;
        }

        /// <summary>Tables that differ only in their level share a name.</summary>
        private static string NameTermOfOne(string dropTableId, UserProgression? player) =>
            player?.LootProgression.GetDropTableLocaKey(dropTableId) is { Length: > 0 } key ? key
            : Terms.Has($"Loot/{dropTableId}") ? $"Loot/{dropTableId}" : $"Loot/{dropTableId.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9')}";
    }

    public static partial class Tooltips
    {
        /// <summary>How a battle comes by its points for the event of a new hero.</summary>
        internal static Words ScorePoints(HeroReleaseEventAdditionalLootSourceData score)
        {
            // The mode is folded into PvP, GuildBoss or Campaign first, so only three descriptions
            // are needed. Without a data component, a fresh config supplies its default
            // multipliers.
            var (mode, config) = (ScoreModeOf(score), score.DataComponent?.scorePointConfig ?? new());
            // The same parameters are passed whatever the mode, and the text uses those it needs.
            // Only PvP has a difficulty multiplier of its own; guild bosses share that of the
            // campaign.
            return new(
                $"UI/HeroReleaseEvent_ScorePoints_{mode}_Tooltip_Description", ("MIN_SP", score.MinScorePoints), ("MAX_SP", score.MaxScorePoints), ("POWER_SP", score.PowerScorePoints),
                ("DIFFICULTY_SP", mode == GameMode.PvP ? config.pvpScorePointsDifficultyMultiplier : config.campaignScorePointsDifficultyMultiplier),
                ("EVENT", HudTexts.Get("UI/HeroReleaseEvent_Name", ("FACTION", HudTexts.Get(Units.FactionNameTerm(score.FactionId ?? ""))))),
                ("STAMINA_SP", config.campaignScorePointsStaminaMultiplier), ("LIGHTNING_VICTORY_SP", config.campaignScorePointsLightningVictoryDifficultyMultiplier));
        }

        /// <summary>All campaigns count alike.</summary>
        internal static GameMode ScoreModeOf(HeroReleaseEventAdditionalLootSourceData score) => score.GameMode is GameMode.PvP or GameMode.GuildBoss ? score.GameMode : GameMode.Campaign;
    }

    public static partial class Ui
    {
        /// <summary>What a reward is called.</summary>
        /// <param name="player">Names what only the player's state knows, such as draws and event points.</param>
        public static void RewardTitle(Localize label, Reward reward, UserProgression? player) => RewardKinds.Of(reward).Title(reward, player).On(label);

        /// <returns>False for what has no amount; the label stays as it was.</returns>
        public static bool RewardAmount(Localize label, RewardType rewardType, int rewardAmount)
        {
            if (rewardType is RewardType.BattlePassPremium or RewardType.Avatar or RewardType.AvatarFrame or RewardType.BattlePassExtraPremium or RewardType.BattlePassPremiumStarter) return false;
            // The term contains the name of the enum member: RewardType.Resource asks for
            // UI/RewardAmount_Resource.
            label.Show($"UI/RewardAmount_{rewardType}", ("REWARD_AMOUNT", rewardAmount));
            return true;
        }

        /// <summary>
        /// A title key from the event's config wins; other data, or none, leads to the term named
        /// after the loot source.
        /// </summary>
        public static string BattlePreviewPopup_LootTooltip_Title_Term(LootSource lootSource, IAdditionalLootSourceData? data) =>
            (data as GameModeExtraRewardEventModuleData)?.config?.TitleLocaKey ?? $"UI/BattlePreviewPopup_LootTooltip_Title_{lootSource}";

        public static void BattlePreviewPopup_LootTooltip_Title(Localize label, LootSource lootSource, IAdditionalLootSourceData? data) =>
            label.Show(BattlePreviewPopup_LootTooltip_Title_Term(lootSource, data));

        /// <summary>
        /// Builds the term just as the title does, so that a caller can ask whether there is a text
        /// before showing it.
        /// </summary>
        public static bool Has_BattlePreviewPopup_LootTooltip_Title_Localized(LootSource lootSource, IAdditionalLootSourceData? data) =>
            Terms.Has(BattlePreviewPopup_LootTooltip_Title_Term(lootSource, data));

        /// <summary>
        /// Event data decides before the type of the drop table, and the loot source comes last. A
        /// live event without a title key of its own falls through to those later cases.
        /// </summary>
        public static void BattlePreviewPopup_LootTooltip_Source_Title(Localize title, LootSource lootSource, DropTableType? rewardDropTableType, IAdditionalLootSourceData? data)
        {
            if (data is HeroReleaseEventAdditionalLootSourceData release) title.Show("UI/HeroReleaseEvent_Name", ("FACTION", Units.FactionNameTerm(release.FactionId ?? "")));
            else if (data is LiveEventProgressionDataModule { config.TitleLocaKey: { } term }) title.Show(term);
            else title.Show(rewardDropTableType == DropTableType.Draft ? "UI/DraftReward_Tooltip_Title" : $"UI/BattlePreviewPopup_LootTooltip_Title_{lootSource}");
        }

        /// <summary>
        /// The order of the cases matters: points for stars and event texts come before the draft
        /// text, and the plain term of the loot source is the last resort. For a chance, a
        /// probability up to and including 1 is read as a fraction and multiplied by 100, while a
        /// larger one is already a percentage: 0.256 and 25.6 both give 25.6.
        /// </summary>
        public static void BattlePreviewPopup_LootTooltip_Source_Description(
            Localize description, LootSource lootSource, DropTableType? rewardDropTableType, IAdditionalLootSourceData? data, double probability)
        {
            var term = $"UI/BattlePreviewPopup_LootTooltip_Source_Description_{lootSource}";
            if (data is CampaignEventAdditionalLootSourceData { PointsConfig: { } points } && lootSource is LootSource.Star1 or LootSource.Star2 or LootSource.Star3)
            {
                // The condition above lets only the three star sources in, so the last case can
                // only be Star3.
                var (stars, amount) = lootSource switch { LootSource.Star1 => ("1Star", points.star1), LootSource.Star2 => ("2Stars", points.star2), _ => ("3Stars", points.star3) };
                description.Show($"CampaignEvents/Ce_BPP_Tooltip_Info_{stars}", ("AMOUNT", amount));
            }
            else if (data is HeroReleaseEventAdditionalLootSourceData) description.Show("UI/HeroReleaseEvent_ShortDescription");
            else if (data is LiveEventProgressionDataModule { config.ShortDescriptionLocaKey: { } own }) description.Show(own);
            else if (rewardDropTableType == DropTableType.Draft) description.Show("UI/DraftReward_Tooltip_Body");
            else if (lootSource == LootSource.BossDamage) description.Show(term, ("REWARD", Resources.ResourceNameTerm(ResourceType.guildCredits, 10)));
            // What has been won no longer knows how likely it was.
            else if (lootSource == LootSource.Chance && probability <= 0) description.Show("UI/BattlePreviewPopup_LootTooltip_Source_Description_ChanceWon");
            else if (lootSource == LootSource.Chance)
                description.Show(
                    data is HonorYourHeroesAdditionalLootSourceData ? "UI/BattlePreviewPopup_LootTooltip_Source_Description_HonorYourHeroesChance" : term,
                    ("PROBABILITY", $"{(probability <= 1 ? probability * 100 : probability):0.##}"));
            else description.Show(term);
        }

        /// <summary>
        /// The probabilities are written as they come, without scaling and with at most two
        /// decimals: 33.333 becomes 33.33.
        /// </summary>
        public static void BattlePreviewPopup_LootTooltip_Source_Mercy(Localize info, PossibleReward reward) => info.Show(
            "UI/BattlePreviewPopup_LootTooltip_Source_Description_Chance_Mercy", ("MERCY_ACTIVATION_THRESHOLD", reward.MercyActivationThreshold),
            ("PROBABILITY", $"{reward.Probability:0.##}"), ("PROBABILITY_WITH_MERCY_SYSTEM", $"{reward.ProbabilityWithMercySystem:0.##}"),
            ("PROBABILITY_FROM_MERCY_SYSTEM", $"{reward.ProbabilityFromMercySystem:0.##}"));

        /// <summary>
        /// The switch binds more tightly than the plus, so the prefix goes before whichever name is
        /// chosen. Sources without a case get the generic text.
        /// </summary>
        public static string GetDelayedRewardsArrivedTextTerm(DelayedRewardsInboxItem rewardsInboxItem) => "UI/" + rewardsInboxItem.source switch
        {
            DelayedRewardsSource.SummoningPortal or DelayedRewardsSource.SummoningProgress => "PurchaseSummoningPortalRewardsArrived_PopupText",
            DelayedRewardsSource.HonorYourHeroes => "HonorYourHeroes_DelayedRewardsArrived_Description",
            DelayedRewardsSource.Purchase => "PurchaseRewardsArrived_PopupText",
            DelayedRewardsSource.BattlePass => "BattlePass_DelayedRewardsArrived_Description",
            DelayedRewardsSource.SyncPvp => "SyncPvp_DelayedRewardsArrived_Description",
            DelayedRewardsSource.ResetUnit => "UnitReset_DelayedRewardsArrived_Description",
            DelayedRewardsSource.LoyaltyProgramMilestoneReward => "LoyaltyProgramRewardsArrived_PopupText",
            DelayedRewardsSource.HomeScreenEvent => "HomeScreenEvent_DelayedRewardsArrived_Description",
            DelayedRewardsSource.CampaignEvent => "CampaignEvent_DelayedRewardsArrived_Description",
            _ => "Generic_DelayedRewardsArrived_Description",
        };

        public static void DelayedRewardsArrivedText(Localize label, DelayedRewardsInboxItem rewardsInboxItem)
        {
            var term = GetDelayedRewardsArrivedTextTerm(rewardsInboxItem);
            // The source alone picks the term; the context only adds the unit's name. A reset
            // without a unit id therefore shows the same term with no name filled in.
            if (rewardsInboxItem.context is DelayedRewardsInboxItemUnitResetContext { unitId: { } unitId }) label.Show(term, ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
            else label.Show(term);
        }

        /// <summary>
        /// The tier's number is cast straight to a unit rarity, so both must count in the same
        /// order. Sets count from 0 and are shown from 1: index 2 reads as set 3.
        /// </summary>
        public static void GuildBossSeasonEndRewardPopup_SuccessMessage(Localize title, TierIndex tierIndex, SetIndex setIndex) => title.Show(
            "UI/GuildBossSeasonEndRewardPopup_SuccessMessage", ("tier_rarity", Units.ColouredRarityNameTerm((UnitRarity)tierIndex.GetIntValue())), ("set_number", setIndex.GetIntValue() + 1));

        // Seasons of the arena. With one time its words differ from those with two.

        public static void Pvp_EndOfSeasonPopup_LeagueChangeText(Localize label, PvpLeagueChange leagueChange, int amountOfMissedSeasons)
        {
            // The enum members are lower-case but the terms are capitalised, so the names are
            // mapped by hand.
            var change = leagueChange switch
            {
                PvpLeagueChange.up => "Up", PvpLeagueChange.down => "Down", PvpLeagueChange.stay => "Stay", PvpLeagueChange.missed => "Missed",
                _ => throw new ArgumentOutOfRangeException(nameof(leagueChange), leagueChange, null),
            };
            label.Show($"UI/PvP_EndOfSeasonPopup_SeasonChange_{change}_Description", ("AMOUNT", amountOfMissedSeasons));
        }

        /// <summary>
        /// Without a second time and in short form, the term ends in OneValue_Short. TIME2 is still
        /// passed then, as an empty text.
        /// </summary>
        public static void Pvp_SeasonClock(Localize label, int seasonNumber, string time1, string? time2, bool isShort) => label.Show(
            $"UI/PvP_Screen_SeasonEndClock_{(time2 == null ? "OneValue" : "TwoValues")}{(isShort ? "_Short" : "")}", ("SEASON_NUMBER", seasonNumber), ("TIME", time1), ("TIME2", time2 ?? ""));

        /// <summary>
        /// This term is spelt with PVP in capitals, unlike the clock above, and must match the
        /// stored key exactly.
        /// </summary>
        public static void Pvp_SeasonEndingClock(Localize label, string time1, string? time2) =>
            label.Show($"UI/PVP_Screen_SeasonEnding_Time_{(time2 == null ? "OneValue" : "TwoValues")}", ("TIME", time1), ("TIME2", time2 ?? ""));
    }
}
