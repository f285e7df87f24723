using System.Collections;
using Engine;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Leads to the page that the player has chosen after a battle, once the map has shown the result. Cleared when the player chooses something else there.</summary>
    public Action? AfterVictory { get; set; }
}

// The changes that a victory brings to the map
public sealed partial class KalnCampaignScreen
{
    private const float BeforeStars = 0.1f, AfterStars = 0.2f, AfterTurn = 0.5f, Quiet = 0.3f;

    /// <summary>The battle from which the player comes, until its stars have been counted.</summary>
    private LastCampaignBattleDto? _lastBattle;
    private (LastCampaignBattleDto Battle, Routine Routine)? _winAnimation;

    /// <summary>Whether unlocked heroes are being shown; the stars follow after that.</summary>
    private bool _isTellingGains;

    /// <summary>Games that run side by side in one process have one each.</summary>
    [ThreadStatic] private static KalnCampaignScreen? _celebrating;

    /// <summary>Whether the stars of the last battle are being counted or are about to be. Tutorials wait for the end.</summary>
    /// <remarks>The map's scene may have been destroyed meanwhile.</remarks>
    internal static bool IsCelebrating => _celebrating is { } map && (map._isTellingGains || map._winAnimation != null) && SceneObject.FindAll<KalnCampaignScreen>().Contains(_celebrating);

    /// <summary>Shows unlocked heroes. New power levels follow after the stars.</summary>
    private void TellGains(Action next) => ViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(() => ViewCommandExecutor.GoOnAfterCelebrations(next));

    private void GoOn(bool hasWon)
    {
        var next = Menus.AfterVictory;
        Menus.AfterVictory = null;
        // Players who go from battle to battle on the map don't see the home screen, so that new power levels are shown here.
        if (next == null && hasWon && !Menus.TutorialStarter.IsAnyTutorialActive()) next = () => ViewCommandExecutor.GoOnAfterPowerLevel(static () => { });
        if (next != null) ViewCommandExecutor.GoOnAfterCelebrations(next);
    }

    /// <summary>Shows the map without the stars of the last battle.</summary>
    private void ShowAsBefore(LastCampaignBattleDto battle)
    {
        _map.GetButton(battle.locationIndex)?.ShowStars(battle.previousNumberOfStars);
        var opened = battle.isFirstWin ? _map.GetButton(battle.locationIndex + 1) : null;
        opened?.UpdateButtonState(LevelButton.State.Locked, _map.GetKind(opened.LocationIndex), 0, isOutOfBattleTokens: false);
    }

    /// <summary>Whether the battle is part of the tutorial, where stars are not counted.</summary>
    private bool IsLesson(LastCampaignBattleDto battle) => battle.locationIndex < Displayed.Campaign.AMOUNT_OF_TUTORIAL_LEVELS;

    public void ShowWinAnimationForLevel(LastCampaignBattleDto battle)
    {
        _isTellingGains = false;
        if (_winAnimation != null) KalnCore.QMLogger.LogWarning("Campaign screen star animation already in progress");
        if (IsHidden() || _winAnimation != null) return;
        _lastBattle = null;
        if (battle.stars <= battle.previousNumberOfStars || IsLesson(battle))
        {
            GoOn(hasWon: true);
            return;
        }
        ShowAsBefore(battle);
        var routine = Run(WinAnimationSequence(battle));
        (_winAnimation, _celebrating) = ((battle, routine), this);
    }

    /// <summary>Ends the animation at once when the player goes on to something else.</summary>
    private void InstantlyFinishWinAnimationSequence()
    {
        (Menus.AfterVictory, _lastBattle, _isTellingGains) = (null, null, false);
        if (_winAnimation is not { } running) return;
        _winAnimation = null;
        Stop(running.Routine);
        _map.GetButton(running.Battle.locationIndex)?.StopAnimationsAndSetStars(running.Battle.stars);
        _map.RefreshLevelButtons();
        _starChests.ShowDelayedAmountInstantly();
    }

    private IEnumerator WinAnimationSequence(LastCampaignBattleDto battle)
    {
        yield return new WaitSeconds(BeforeStars);
        var gained = battle.stars - battle.previousNumberOfStars;
        if (_map.GetButton(battle.locationIndex) is { } button)
        {
            FlyStars(button, gained);
            button.ShowStarSequence(battle.previousNumberOfStars, battle.stars);
            yield return new WaitSeconds(LevelButton.GetSecondsOfStars(gained));
        }
        else _starChests.ShowDelayedAmountInstantly();
        yield return new WaitSeconds(AfterStars);
        var next = battle.locationIndex + 1;
        if (battle.isFirstWin && next < Displayed.Campaign.GetNumberOfLocations())
        {
            if (_map.GetButton(next) == null)
            {
                _displayed = Find(Displayed.Campaign, Displayed.Part + 1);
                Refresh();
                yield return new WaitSeconds(AfterTurn);
            }
            _map.GetButton(next)?.ShowUnlockSequence(_map.GetKind(next));
        }
        if (Menus.AfterVictory != null || Menus.Player.playerProgression.HasUnclaimedPowerLevelUp()) yield return UntilQuiet();
        _winAnimation = null;
        GoOn(hasWon: true);
    }

    /// <summary>Waits until the mouse rests: a popup that opens under a moving mouse would catch a tap that was meant for something else.</summary>
    private static WaitForCondition UntilQuiet()
    {
        var (pointer, since) = (Devices.Pointer, Clock.RealNow);
        return new(() =>
        {
            if (Devices.Pointer != pointer || Devices.Fingers.Count > 0) (pointer, since) = (Devices.Pointer, Clock.RealNow);
            return Clock.RealNow - since >= Quiet;
        });
    }

    private void FlyStars(LevelButton from, int amount)
    {
        var (gold, isFirst) = (Engine.Views.Theme.Color("gold"), true);
        var flight = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<AttractedParticles>(10, 10), _starChests.Star.Transform);
        flight.Particles.Color = (gold, gold);
        flight.Show(Engine.Views.Theme.Icon("star"), amount, from.Transform.Position, _ =>
        {
            SoundPlayer.Instance?.OnAddTopBarReward();
            if (isFirst) _starChests.AnimateDelayedAmount();
            isFirst = false;
        }, gold);
    }
}
