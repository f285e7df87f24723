/*
 * Starts the tutorials of a battle and keeps them in step with it. TryTriggerStartTutorial asks
 * the game mode for an id, TryStartTutorial prepares the match for that tutorial, and
 * StartTutorial hooks TryTriggerStartTutorial to its end, so that one tutorial can follow another
 * until the mode names none that can start. The battle itself waits in EnableBattleAfterTutorial
 * if a tutorial comes before the deployment. _takeUpTutorial holds the way back to a tutorial that
 * was put aside while the computer plays.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Tutorials that begin with a battle
public sealed partial class KalnMainView
{
    public bool TryStartTutorial(string tutorialId)
    {
        if (string.IsNullOrEmpty(tutorialId) || _globals.tutorialManager?.GetTutorial(tutorialId) is not { } tutorial || _globals.tutorialManager.IsTutorialActive()) return false;
        switch (tutorial.specialBehaviour)
        {
            case SpecialBehaviour.None: break;
            // Only units whose chance is above 0 get the bonus; if there are none, the tutorial
            // starts all the same.
            case SpecialBehaviour.FirstTimeCrit: AddBonus(UnitBonus.FirstAttackCritical, unit => unit.GetStat(StatType.CriticalChance, StatPart.Current) > 0); break;
            case SpecialBehaviour.FirstTimeBlock: AddBonus(UnitBonus.FirstDefenseBlock, unit => unit.GetStat(StatType.BlockChance, StatPart.Current) > 0); break;
            case SpecialBehaviour.ForcePrecisionShotOnFirstTurn:
                if (!AddBonus(UnitBonus.ForceAbilityOnFirstTurn, unit => unit.GetUnitId() == tutorial.specialBehaviourData))
                {
                    _logger.Log(
                        $"no matching units found for special behaviour ForcePrecisionShotOnFirstTurn with id '{tutorial.specialBehaviourData}'", LogTopic.Tutorial,
                        LogLevel.Error);
                }
                break;
            case SpecialBehaviour.ForceRebuildingProtocols:
                // Without a whole number in the data, or without this ability in the battle,
                // nothing is set, but the tutorial still starts.
                if (int.TryParse(tutorial.specialBehaviourData, out var times)
                    && _currentBattle.Abilities.PassiveAbilities.TryGetValue(TriggeredAbilityType.RebuildingProtocols, out var protocols))
                {
                    protocols.TutorialAbilityBehaviours[TutorialAbilityBehaviour.ForceRebuildingProtocols] = times;
                }
                break;
            case SpecialBehaviour.HasUsedAbilitiesLessThanXTimes:
                // With a limit of 3 the tutorial starts at 2 used abilities, but no longer at 3.
                // Data that is not a number also prevents it.
                if (!int.TryParse(tutorial.specialBehaviourData, out var limit)
                    || _globals.achievementProgression.GetCurrentProgress(AchievementCounterId.abilitiesUsed) >= limit) return false;
                break;
            default:
                Engine.Log.Write(Engine.LogKind.Warning, $"Unhandled special trigger for tutorial in battle: {tutorial.specialBehaviour}");
                break;
        }
        StartTutorial(tutorial);
        return true;
    }

    private void TryTriggerStartTutorial()
    {
        _takeUpTutorial = null;
        _globals.tutorialManager?.Destroy();
        TryStartTutorial(_activeGameSource.TryTriggerStartTutorial());
    }

    private void StartTutorial(Tutorial tutorial)
    {
        var manager = _globals.tutorialManager;
        manager.InitializeBattle(CameraMovement);
        manager.StartTutorial(tutorial, _activeGameSource.CurrentMatchIndex, out _, _gameViews.InputController, null);
        _globals.tutorialStatus?.MarkTutorialAsDisabled(tutorial.id);
        // Once the battle is over, no further tutorial may follow this one.
        if (!IsBattleOver()) manager.OnTutorialFinishedOneShot += TryTriggerStartTutorial;
    }

    /// <summary>Goes on with the tutorial that has given way to the computer; null without one.</summary>
    private Action? _takeUpTutorial;

    /// <summary>While the computer plays for the player there is no tutorial, but whoever takes his heroes back still wants to learn. Texts about the end of the battle are shown all the same.</summary>
    private void GiveTutorialToWhoeverPlays()
    {
        if (IsBattleOver()) return;
        if (_gameViews.IsAutoPlayActive)
        {
            // OnFrame comes here in each running frame, so PutAside may have nothing more to
            // return; the callback from an earlier frame is then kept.
            _takeUpTutorial = _globals.tutorialManager?.PutAside() ?? _takeUpTutorial;
            return;
        }
        var takeUp = _takeUpTutorial;
        // Cleared before the call, so that the tutorial is resumed only once.
        _takeUpTutorial = null;
        takeUp?.Invoke();
    }

    private void ForgetTutorial()
    {
        _takeUpTutorial = null;
        if (_globals.tutorialManager is not { } tutorials) return;
        // The handler goes first, so that Destroy cannot start the next tutorial through it.
        tutorials.OnTutorialFinishedOneShot = null;
        tutorials.Destroy();
    }

    /// <summary>Enables the battle at once, or after the tutorial that comes before the preparation.</summary>
    private void EnableBattleAfterTutorial()
    {
        // The assignment replaces the TryTriggerStartTutorial that StartTutorial has added. Both
        // events lead to EnableBattle, which ignores a second call.
        if (_globals.tutorialManager is { IsBeforeDeploy: true } manager) manager.OnTutorialFinishedOneShot = manager.OnTutorialFinishedPreDeploy = EnableBattle;
        else EnableBattle();
    }

    private void CancelTutorials()
    {
        _globals.tutorialManager?.Destroy();
        _globals.tutorialManager?.CancelTutorial();
    }

    /// <returns>Whether any unit got the bonus.</returns>
    private bool AddBonus(UnitBonus bonus, Predicate<IEntity> deserves)
    {
        var units = _runner.Match.GetState().GetAllWith<UnitComponent>().FindAll(deserves);
        foreach (var unit in units) _runner.Apply(new AddUnitBonusMessage(unit.Id, bonus));
        return units.Count > 0;
    }
}
