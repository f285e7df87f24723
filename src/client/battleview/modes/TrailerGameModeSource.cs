/*
 * Plays a recorded battle one step per tap and closes it with a staged defeat. SetupReplayHud puts
 * up the tap HUD, whose taps continue the replay in step mode, and RunNextStepInternal decides how
 * much one step covers. Both the end of the recorded steps and a normal finish lead to ShowDefeat,
 * which shows fixed heroes and rating data instead of the real result. Closing that screen
 * restarts the battle.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows a battle for filming. A tap anywhere continues it, and after the defeat at its end it starts again.</summary>
public sealed class TrailerGameModeSource(Replay replay, IUnitProgression? unitProgression, IKalnLogger? logger, MenuSystems? menuSystems, Settings? settings)
    : AReplayGameModeSource(replay, unitProgression, logger, menuSystems, settings, ReplayMode.StepByStep, GameModeOptions.FromReplay(replay))
{
    /// <summary>
    /// CreateResult adds half of a hero's XP without raising the level, so entries need at most 266
    /// XP to stay below this: 266 + 133 = 399.
    /// </summary>
    private const int XpForNextLevel = 400;
    private static readonly (string Id, int Level, int Xp)[] _heroes =
        [("sarmaVessant", 10, 140), ("sarmaAlmoric", 10, 220), ("sarmaApothecary", 3, 90), ("sarmaTalvecorSgt", 3, 160), ("sarmaEliminatorSgt", 3, 60)];

    public override string Name => "Trailer";
    public override bool IsDangerZoneAllowed => false;
    public override bool PreventHumanControl(PlayerId playerId) => true;

    /// <summary>Ends the battle with a defeat, whatever its recorded result is.</summary>
    public override bool TryCaptureNormalFinish(BattleEndReason playerEndReason)
    {
        ShowDefeat();
        return true;
    }

    public override void CloseHud()
    {
        MenuSystems.BattleMenus.invisibleTapReplayHud.Try(hud => hud.SetHidden(true));
        base.CloseHud();
    }

    protected override void SetupReplayHud()
    {
        MenuSystems.BattleMenus.invisibleTapReplayHud.Get()!.Show(() => ContinueInMode(ReplayMode.StepByStep));
        var hud = MenuSystems.BattleMenus.kalnGameHud.Get()!;
        hud.SetPermanentSettingsButtonVisibilityNew(false);
        hud.SetSettingsButtonVisibility(false);
    }

    protected override void HandleStartMatchInternal() => RunDeployment();
    protected override void UpdateReplayHud() { }

    /// <summary>An action and its consequences are a single step.</summary>
    protected override bool RunNextStepInternal()
    {
        if (ReplayRunner.PeekNextStep() is not { } next)
        {
            ShowDefeat();
            return false;
        }
        // A move runs together with the step after it. The result is true for a move even if
        // nothing follows, because the move itself was run.
        if (next is MoveUnitMessage) base.RunNextStepInternal();
        return base.RunNextStepInternal() || next is MoveUnitMessage;
    }

    private void ShowDefeat()
    {
        // The end can arrive by two paths, so a screen that is already visible is left as it is.
        if (MenuSystems.BattleMenus.kalnBattleEnd.Get() is not { } screen || !screen.IsHidden()) return;
        MenuSystems.BattleMenus.invisibleTapReplayHud.Try(hud => hud.SetHidden(true));
        screen.ShowPvp(
            didWin: false, ([.. _heroes.Select(hero => CreateResult(hero.Id, hero.Level, hero.Xp))], null),
            new()
            {
                PlayerName = "Aldery", Avatar = new() { AvatarId = "skorr_siglith_01", FrameId = AvatarData.DEFAULT_FRAME }, NewPosition = Task.FromResult(12), OldPosition = 10, RatingChange = -5,
                LootResult = LootResult.Empty(), IsSeasonStillRunning = true, LeagueVisualId = "league_4",
            },
            () =>
            {
                // Hidden before the restart, because ShowDefeat does nothing while the screen is
                // visible.
                screen.Hide();
                MainView.RestartLastBattle();
            }, []);
    }

    private UnitEndResult CreateResult(string id, int level, int xp)
    {
        UnitXp before = new() { CurrentLevel = new(level), CurrentXp = xp, MaxXpForLevel = XpForNextLevel, HasNextLevel = true, MaxLevel = new(50) };
        // Half is rounded down: 140 XP gains 70 and ends at 210.
        return new() { UnitId = id, UnitModel = GetUnitModel(id, isPvpEnemyUnit: false), IsDead = true, TotalXpGained = xp / 2, XpBefore = before, XpAfter = before with { CurrentXp = xp + xp / 2 } };
    }
}
