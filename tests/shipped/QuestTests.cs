/*
 * Plays campaign battles with a new player for each quest until that quest can be claimed. The
 * content is changed so that just one quest exists at a time. Battles run without a view, the
 * computer moving for both sides, and their statistics are handed to the player, whose progression
 * counts them towards the quest. Outcomes are kept by seed and configuration, so later quests
 * reuse them.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln.Shipped.Tests;

public class QuestTests
{
    private const int ManyBattles = 30;

    /// <summary>Each player goes the same way, until the quest is done: their battles are fought once.</summary>
    private readonly Dictionary<string, (bool IsWon, BattleStatisticQuery Statistics)> _fought = [];

    /// <summary>Whoever just plays on finishes each of them.</summary>
    [Fact, Trait("Category", "Slow")]
    public void CampaignBattlesFinishTheDailyQuests()
    {
        // Loaded for this test alone, because the loop empties its quest groups.
        GameContent content = GameContent.Load(Folders.Content);
        Dictionary<string, QuestGroupDto> groups = content.Config.quests.groups!.Where(group => group.Key is "daily" or "laundryList").ToDictionary();
        // The pairs are copied to a list first, since the loop clears the very lists they come
        // from.
        foreach (var (group, config) in groups.Values.SelectMany(group => group.quests.Select(config => (group, config))).ToList())
        {
            foreach (QuestGroupDto other in groups.Values) other.quests.Clear();
            group.quests.Add(config);
            // Each quest starts from the same seed, so that the players meet the same battles and
            // the kept outcomes can be found again.
            Seeds.Repeat(1);
            LocalPlayer player = new(content, folder: null);
            IQuestProgression progression = player.Progression.questProgression;
            IQuestModel quest = Assert.Single(progression.GetRegularQuestModels());
            // A quest that is not done must give nothing when claimed.
            Assert.Null(progression.ClaimQuest(quest.Id));
            for (int i = 0; i < ManyBattles && !quest.IsClaimable(); i++) Fight(content, player, seed: i);
            Assert.True(quest.IsClaimable(), config.name);
            Assert.NotEmpty(progression.ClaimQuest(quest.Id)!.Rewards);
        }
    }

    /// <summary>The next battle, which the computer plays for both sides.</summary>
    private void Fight(GameContent content, LocalPlayer player, int seed)
    {
        ContentBattles battles = new(content);
        IUnitProgression units = player.Progression.UnitProgression;
        // NextBattle counts from one and the list from zero. The strongest unlocked heroes fill as
        // many places as the battle has spawn points.
        List<IUnitModel> lineup = [.. units.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(battles.Campaign[player.NextBattle - 1].spawnpoints)];
        BattleConfiguration battle = battles.CreateCampaignBattle(player.NextBattle, units, lineup, PlayerType.Human);
        // The whole configuration is part of the key, so a hero who has grown since leads to a new
        // fight.
        var same = $"{seed} {JsonConvert.SerializeObject(battle)}";
        if (!_fought.TryGetValue(same, out var end)) _fought[same] = end = Fight(battle, seed);
        player.EndBattle(player.NextBattle, end.IsWon ? 3 : 0, hasLightningVictory: end.IsWon, lineup.ToDictionary(hero => hero.Id, _ => 20), end.Statistics);
        MadeUpPlayer.GoOn(player);
    }

    private static (bool, BattleStatisticQuery) Fight(BattleConfiguration battle, int seed)
    {
        KalnRunner runner = new(battle, recordBattleQuerySimulationRequests: false);
        runner.Initialize(battle, seed, null, new() { RecordReplay = false, AddInputInterceptor = false }, new KalnLogger());
        IMatchState state = runner.Match.GetState();
        runner.StartMatch();
        while (!state.IsMatchFinished())
        {
            // A computer's turn comes in steps; they are run to the end before the match is asked
            // again whose turn it is.
            for (var steps = runner.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId()); steps.MoveNext();) { }
        }
        bool isWon = state.GetMatch().WinnerId == state.GetPlayers()[0].Id;
        return (isWon, new(state, runner, new KalnLogger(), GameMode.Campaign, useCache: true));
    }
}
