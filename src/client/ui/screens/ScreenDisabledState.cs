using Engine;

namespace KalnClient;

/// <summary>Why a screen has no content to show.</summary>
public enum ScreenDisabledState { None = 0, SeasonEnding = 1, SeasonMissing = 2 }

public interface IScreenWithDisabledState
{
    ScreenDisabledState GetScreenDisabledState();
    bool IsInDisabledState();
    void SetScreenDisabledState(ScreenDisabledState state);
}

/// <summary>Base class for screens that can stay open while their content does not exist.</summary>
public abstract class AScreenWithDisabledState : Screen, IScreenWithDisabledState
{
    private ScreenDisabledState _state;

    protected SceneObject[] ElementsToHideWhenScreenIsDisabled { get; set; } = [];

    public ScreenDisabledState GetScreenDisabledState() => _state;
    public bool IsInDisabledState() => _state != ScreenDisabledState.None;

    public void SetScreenDisabledState(ScreenDisabledState state)
    {
        if (state == _state) return;
        _state = state;
        foreach (var element in ElementsToHideWhenScreenIsDisabled) element.SetActive(!IsInDisabledState());
        UpdateElementsForScreenDisabledStateInternal();
    }

    protected virtual void UpdateElementsForScreenDisabledStateInternal() { }
}

/// <summary>Base class for parts of a screen that can stay open while their content does not exist.</summary>
public abstract class ScreenWithDisabledStateComponent : Behaviour, IScreenWithDisabledState
{
    private ScreenDisabledState _state;

    public ScreenDisabledState GetScreenDisabledState() => _state;
    public bool IsInDisabledState() => _state != ScreenDisabledState.None;

    public void SetScreenDisabledState(ScreenDisabledState state)
    {
        if (state == _state) return;
        _state = state;
        UpdateElementsForScreenDisabledState();
    }

    protected abstract void UpdateElementsForScreenDisabledState();
}
