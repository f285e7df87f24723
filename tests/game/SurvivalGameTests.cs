/*
 * Plays the seasonal survival battle through the menus and compares the progression with what the
 * screens show. Both tests open an EventGame on the season and go in by the survival button; the
 * progression they read belongs to the running game, so values change between two reads. One test
 * lets game.Fight take the battle to its end, the other stops at deployment to look at the cards
 * and ends the battle as a loss.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class SurvivalGameTests
{
    /// <summary>By taps, from the battle tab on. The computer leads the battle.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ABattleAgainstTheWavesCountsForTheSeason()
    {
        using EventGame game = new(GameContent.Load(Folders.Content), "season", nameof(SeasonalEventGameModeButton));
        (ISeasonalEventProgression season, ILiveEventsSurvivalModuleProgression survival) = (game.Progression.SeasonalEventProgression, game.Progression.LiveEventsSurvivalModuleProgression);
        LiveEventId liveEvent = season.GetLiveEventId()!.Value;
        // Read before the battle, because the check further down is for growth and not for a fixed
        // number.
        int points = season.GetEventPoints();
        game.Tap("UI/Survival_ToBattle");
        game.Fight();

        // One attempt costs one stamina. Comparing with the maximum works because the event begins
        // with full stamina.
        Assert.Equal(survival.GetStaminaProgression(liveEvent)!.GetMaxAmount() - 1, survival.GetStaminaProgression(liveEvent)!.GetCurrentAmount());
        Assert.True(survival.GetHighscore(liveEvent) > 0);
        // At least the first medal.
        Assert.True(season.GetEventPoints() > points);
        // Exactly one visible page passes: none gives null, and two make SingleOrDefault throw.
        Assert.NotNull(SceneObject.FindAll<SeasonalEventScreen>().SingleOrDefault(page => !page.IsHidden()));
        Task<FetchResult<PvpLeaderboardDto>> ranking = season.GetLeaderboardAsync();
        // Gives the answer up to 100 rounds to arrive, since reading Result too early would block
        // the thread.
        for (int i = 0; i < 100 && !ranking.IsCompleted; i++) game.SeeRewards();
        Assert.Equal(survival.GetHighscore(liveEvent), ranking.Result.Data!.heroRating);
        Assert.True(game.Errors.Count == 0, string.Join("\n", game.Errors));
    }

    /// <summary>Also that of the leader, who can become legendary in the battle, and is lent to whoever does not have him.</summary>
    [Fact, Trait("Category", "Slow")]
    public void CardsShowHeroesAsTheyBegin()
    {
        using EventGame game = new(GameContent.Load(Folders.Content), "season", nameof(SeasonalEventGameModeButton));
        // Remove returns true for a unit that was there, so this also proves that the player had
        // the leader until now.
        Assert.True(((UnitProgressionData)game.Player.Data.units).units.Remove(game.Progression.SeasonalEventProgression.GetSurvivalFeaturedUnitId()!));
        game.Tap("UI/Survival_ToBattle");
        game.Tap("UI/BattlePreviewPopup_Battle");
        game.SeeRewards("StartBattle");
        List<IUnitModel> cards = [.. SceneObject.FindAll<UnitDeploymentHud>().Single().GetInChildren<HeroWidget>().Select(card => card.UnitModel).OfType<IUnitModel>()];
        Assert.Equal(game.Progression.SeasonalEventProgression.GetSurvivalFeaturedUnitId(), cards[0].Id);
        Assert.All(cards, unit => Assert.Equal(UnitRarity.Common, unit.GetRarity()));
        // The leader stands first whatever his power; behind him powers must fall, as 50, 40, 40
        // do.
        Assert.Equal(cards.Skip(1).Select(unit => unit.GetPower()).OrderDescending(), cards.Skip(1).Select(unit => unit.GetPower()));
        game.Tap("StartBattle");
        game.Await("EndTurnButton");
        game.End(BattleEndReason.EnemyWon, views =>
        {
            // Unit ids on the board begin with the hero's id and may go on after it, hence the
            // prefix.
            Assert.Contains(views.GetAllUnitViews(), unit => unit.UnitId.StartsWith(cards[0].Id, StringComparison.Ordinal));
            ((KalnGameViews)views).StateMachineActions.SkipToNextWave();
        });
        // At home the player has nobody to show, and nobody who could learn anything.
        BattleEndUnitPortrait leader = SceneObject.FindAll<BattleEndUnitPortrait>().Single(portrait => GetUnit(portrait).Id == cards[0].Id);
        Assert.Equal(cards[0].GetPower(), GetUnit(leader).GetPower());
        // The leader may have no active bar, and the others need at least one.
        Assert.All(SceneObject.FindAll<BattleEndUnitPortrait>(), portrait => Assert.Equal(portrait != leader, portrait.GetInChildren<AnimatedUnitXpProgressBar>().Any(bar => bar.SceneObject.ActiveSelf)));
        // Points that were not shown any more count in the rows as they do in the score.
        int score = (int)game.Progression.LiveEventsSurvivalModuleProgression.GetHighscore(game.Progression.SeasonalEventProgression.GetLiveEventId()!.Value)!;
        Assert.Equal(["0", Numbers.Write(score)], SceneObject.FindAll<SurvivalBattleEndAchievementWidget>().Select(row => row.GetInChildren<TextLabel>().Last().Text));

        static IUnitModel GetUnit(BattleEndUnitPortrait portrait) => portrait.GetInChildren<HeroWidget>().Single().UnitModel!;
    }
}
