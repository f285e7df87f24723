/*
 * Builds the tooltips that explain a campaign event's points: one for the extra points of a bought
 * offer, one that splits a battle's score by source. Both start from Begin with a header term and
 * add their content to it, and the split leaves the offer's bonus out.
 */
using KalnMeta;

namespace KalnClient;

// Where the points of a campaign event come from
public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        private const string Campaign = "CampaignEvents/Ce_";

        /// <param name="bonusOfferTitleTerm">Of what the player has bought.</param>
        public static DynamicTooltipDefinition CampaignEventBattleEndBonusOffer(string bonusOfferTitleTerm, int bonusProgressAmount, int totalPointsGained) => Begin(Campaign + "BES_Tooltip_Info_BonusOffer_header")
            .AddDescription(text => text.Show(Campaign + "BES_Tooltip_Info_BonusOffer_description", ("AMOUNT", bonusProgressAmount), ("AMOUNT_FULL", totalPointsGained))).AddSeparator()
            .AddInfo(text => CampaignEvent.BattlEndScreen_BonusOfferSource(text, bonusOfferTitleTerm));

        /// <summary>The bonus of an offer is told by itself.</summary>
        public static DynamicTooltipDefinition CampaignEventScoreBreakdown(CampaignEventBattleScoreBreakdown scoreBreakdown)
        {
            const string Breakdown = Campaign + "BES_Tooltip_ScoreBreakdown_";
            var rows = Begin(Breakdown + "Header");
            // A value of 1 or less gives Bronze, 2 Silver and 3 or more Gold. The member's name
            // becomes part of a term below (2 leads to MilestoneReward_Silver_StyledName), so
            // renaming a member changes the key.
            var medal = scoreBreakdown.masteryReached switch { <= 1 => Medal.Bronze, 2 => Medal.Silver, _ => Medal.Gold };
            // A source without points gets no row: 50, 0, 10 and 0 give two rows.
            foreach (var (term, points) in (ReadOnlySpan<(string, int)>)
                [
                    (Breakdown + "Name_GeneralVictory", scoreBreakdown.@base), (Campaign + "BPP_Tooltip_LV_Header", scoreBreakdown.lightningVictory),
                    (Breakdown + "Name_Medal", scoreBreakdown.pointsFromStars), ($"{Campaign}MilestoneReward_{medal}_StyledName", scoreBreakdown.pointsFromMastery),
                ])
                if (points > 0) rows.Add(Pair(text => text.Show(term, ("AMOUNT", scoreBreakdown.starsReached)), text => text.Show(Breakdown + "Score", ("AMOUNT", points))));
            // The bonus is excluded because no row above shows it; with it the total could exceed
            // the sum of the rows.
            return rows.AddSeparator().Add(Pair(Term(Breakdown + "Summary"), text => text.Show(Breakdown + "Combined", ("AMOUNT", scoreBreakdown.Sum(excludeBonus: true)))));
        }
    }
}
