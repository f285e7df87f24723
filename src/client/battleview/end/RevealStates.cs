using System.Collections;
using Engine;

namespace KalnClient;

// The steps in which all result screens reveal themselves. Each screen has subclasses of its own, because steps are found by their class.

/// <summary>The first step. It blocks taps.</summary>
public abstract class OpenState : TimelineControlledScreenBaseState
{
    private Action _goOn = null!;

    public void Enter(EndScreen screen, Action goOn)
    {
        _goOn = goOn;
        screen.AllowTaps(false);
        base.Enter();
    }

    protected override void HandleAnimationEndEvent() => _goOn();
}

/// <summary>A step that lasts as long as its timeline.</summary>
public abstract class PassingState : TimelineControlledScreenBaseState
{
    private Action _goOn = null!;

    public void Enter(Action goOn)
    {
        _goOn = goOn;
        base.Enter();
    }

    protected override void HandleAnimationEndEvent() => _goOn();
}

/// <summary>A step that moves a bar and then pauses, so that the player can look at it.</summary>
public abstract class BarState : TimelineControlledScreenBaseState
{
    internal float TimeInState = 1;

    public void Enter(Action moveBar, Action goOn) => Run(Move(moveBar, goOn));

    private IEnumerator Move(Action moveBar, Action goOn)
    {
        moveBar();
        yield return new WaitSeconds(TimeInState);
        goOn();
    }
}

/// <summary>Lets all heroes gain their experience at once, and then celebrates those who have risen in level.</summary>
public abstract class UpdateXpState : TimelineControlledScreenBaseState
{
    public const string ANIMATE_XP_PROGRESS_SOUND_EFFECT = "SFX_UI_meter_fill_loop";

    /// <summary>Creates the sound that plays while a bar is filling.</summary>
    public static Effect CreateSound() => new()
    {
        name = ANIMATE_XP_PROGRESS_SOUND_EFFECT, looping = true, soundComponents = [new() { soundEvent = new() { wwiseEvent = SoundPlayer.Instance?.MeterFillLoopName() }, stopOnEffectStop = true }],
    };

    internal float SecondsToWaitBeforeCelebration = 0.3f;
    private BattleEndUnitPortrait[] _unitPortraits = [];
    private bool _hasAnyUnitLevelUp, _allAtOnce;
    private NamedEffects _animateXpProgressSoundEffects = null!;
    private LevelUpEffect? _levelUpEffect;
    private Action _goOn = null!;

    /// <param name="levelUpEffect">The shared picture of a level-up; null if each portrait has its own effect.</param>
    /// <param name="allAtOnce">Whether the heroes are celebrated at the same time instead of one after the other.</param>
    public void Init(
        IEnumerable<BattleEndUnitPortrait> unitPortraits, bool hasAnyUnitLevelUp, NamedEffects soundEffects, LevelUpEffect? levelUpEffect = null, bool allAtOnce = false)
    {
        (_unitPortraits, _hasAnyUnitLevelUp, _animateXpProgressSoundEffects) = ([.. unitPortraits], hasAnyUnitLevelUp, soundEffects);
        (_levelUpEffect, _allAtOnce) = (levelUpEffect, allAtOnce);
    }

    public void Enter(Action goOn)
    {
        _goOn = goOn;
        _animateXpProgressSoundEffects.PlayEffect(ANIMATE_XP_PROGRESS_SOUND_EFFECT);
        base.Enter();
        ForAll((portrait, done) => portrait.AnimateXpProgressIfNecessary(done), HandleXpFinished);
        HandleXpStarted();
    }

    public void LevelUpTopUnitPortraits()
    {
        _levelUpEffect?.Play();
        if (_allAtOnce) ForAll((portrait, done) => portrait.AnimateLevelUpIfNecessary(done), _goOn);
        else LevelUp(0);
    }

    /// <summary>Lets subclasses fill other bars together with the experience.</summary>
    protected virtual void HandleXpStarted() { }

    private void HandleXpFinished()
    {
        _animateXpProgressSoundEffects.StopEffect(ANIMATE_XP_PROGRESS_SOUND_EFFECT);
        if (_hasAnyUnitLevelUp && _unitPortraits.Length > 0) Run(CelebrateLater());
        else _goOn();
    }

    private IEnumerator CelebrateLater()
    {
        yield return new WaitSeconds(SecondsToWaitBeforeCelebration);
        LevelUpTopUnitPortraits();
    }

    private void LevelUp(int index)
    {
        if (index < _unitPortraits.Length) _unitPortraits[index].AnimateLevelUpIfNecessary(() => LevelUp(index + 1));
        else _goOn();
    }

    private void ForAll(Action<BattleEndUnitPortrait, Action> start, Action finished)
    {
        var left = _unitPortraits.Length;
        if (left == 0) finished();
        foreach (var portrait in _unitPortraits)
            start(portrait, () =>
            {
                if (--left == 0) finished();
            });
    }
}

/// <summary>Reveals one reward after the other.</summary>
public abstract class LootState : TimelineControlledScreenBaseState
{
    internal float SecondsBetweenLootShowing = 0.1875f;

    public void Enter(IEnumerable<BattleEndScreenRewardWidget> rewardWidgets, Action goOn)
    {
        base.Enter();
        Run(ShowLoot([.. rewardWidgets], goOn));
    }

    private IEnumerator ShowLoot(BattleEndScreenRewardWidget[] rewardWidgets, Action goOn)
    {
        foreach (var widget in rewardWidgets)
        {
            widget.AnimateShow();
            yield return new WaitSeconds(SecondsBetweenLootShowing);
        }
        goOn();
    }
}

/// <summary>The last step: it shows the buttons and allows taps.</summary>
public abstract class ButtonsState : TimelineControlledScreenBaseState
{
    private EndScreen _screen = null!;
    private Action? _goToNextState;

    public void Enter(EndScreen screen, Action? goToNextState = null)
    {
        (_screen, _goToNextState) = (screen, goToNextState);
        base.Enter();
    }

    protected override void HandleAnimationEndEvent()
    {
        _screen.AllowTaps(true);
        _goToNextState?.Invoke();
    }
}
