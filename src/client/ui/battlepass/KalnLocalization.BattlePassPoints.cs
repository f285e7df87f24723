using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class BattlePass
    {
        public static void BattlePass_SeasonTimer(Localize label, string time1, string? time2) => label.Show("UI/BattlePass_SeasonTimer", ("TIME", $"{time1} {time2}".TrimEnd()));

        /// <summary>For what the pass gives points.</summary>
        /// <param name="legendaryEventFactionId">None while there is no such event, as the next two.</param>
        public static void BattlePass_Tooltip_Body_Winpoints(
            Localize label, Dictionary<GameMode, int> scores, string? legendaryEventFactionId, string? linearHeroEventHeroId, string? campaignEventId, bool isStarterBp) =>
            label.Show(
                isStarterBp ? "UI/BattlePass_Tooltip_Body_Winpoints_Starter" : "UI/BattlePass_Tooltip_Body_Winpoints",
                ("SCORES", BattlePass_Scores_Summary(scores, legendaryEventFactionId, linearHeroEventHeroId, campaignEventId)));

        /// <summary>A line for each mode that can be played now; the other side of a campaign only where it gives something else.</summary>
        public static string BattlePass_Scores_Summary(Dictionary<GameMode, int> scores, string? legendaryEventFactionId, string? linearHeroEventHeroId, string? campaignEventId) =>
            string.Concat(scores.Where(it => it.Key switch
            {
                GameMode.LinearHeroEvent => !string.IsNullOrEmpty(linearHeroEventHeroId),
                GameMode.LegendaryEvent => !string.IsNullOrEmpty(legendaryEventFactionId),
                GameMode.CampaignEvent => !string.IsNullOrEmpty(campaignEventId),
                GameMode.MirrorCampaign => !scores.TryGetValue(GameMode.Campaign, out var same) || same != it.Value,
                GameMode.MirrorEliteCampaign => !scores.TryGetValue(GameMode.EliteCampaign, out var same) || same != it.Value,
                _ => true,
            }).Select(it => HudTexts.Get(
                "UI/BattlePass_Tooltip_Body_Winpoints_GameModeRow", ("GAME_MODE", HudTexts.Get(Ui.QuestGameModeTerm(it.Key))), ("SCORE", Numbers.Write(it.Value))) + "\n"));
    }
}
