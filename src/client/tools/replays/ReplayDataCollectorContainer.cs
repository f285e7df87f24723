/*
 * Puts the recording, the output stream or the current state of a battle on the clipboard, one
 * button for each. Show supplies the battle's state and recorder, and Clear drops them. A tap
 * without the data it needs leaves the clipboard as it was.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using Newtonsoft.Json;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The state of a battle at one moment.</summary>
/// <param name="epochTimestamp">The seconds since 1970.</param>
public sealed record TimedMatchState(long epochTimestamp, IMatchState state);

/// <summary>Copies the state of the running battle, for developers who look for a mistake in it.</summary>
public sealed class ReplayDataCollectorContainer : Behaviour
{
    internal Button CopyReplayButton = null!, CopyBattleStateButton = null!, CopyReplayOutputStreamButton = null!;
    private IMatchState? _state;
    private IReplayProvider? _replayProvider;

    /// <param name="isAllowed">Whether the settings of the build allow it.</param>
    public void Init(bool isAllowed) => SceneObject.SetActive(isAllowed);
    /// <summary>
    /// Both references are held until Clear or the next Show, and are read only on a tap, so a copy
    /// reflects that moment.
    /// </summary>
    public void Show(IMatchState state, IReplayProvider replayProvider) => (_state, _replayProvider) = (state, replayProvider);
    public void Clear() => (_state, _replayProvider) = (null, null);

    public void OnCopyReplayTapped()
    {
        if (_replayProvider?.GetRecordedReplay() is { } replay) Devices.Clipboard = ReplaySerializer.SerializeReplay(replay, optimize: false);
    }

    public void OnCopyReplayOutputStream()
    {
        // An empty output counts as none, so that it does not wipe the clipboard.
        if (_replayProvider?.GetRecordedReplay()?.GetWholeBattleOutputStream() is { Length: > 0 } output) Devices.Clipboard = output;
    }

    public void OnCopyBattleStateTapped()
    {
        // The time is that of the tap, in UTC, and not a time within the battle.
        if (_state != null) Devices.Clipboard = JsonConvert.SerializeObject(new TimedMatchState(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), _state), new MatchStateConverter());
    }

    protected override void OnCreated()
    {
        Text("Copy", "body", this, Align.MiddleLeft, 0, 0, 100, 60);
        CopyReplayButton = Choice("REPLAY", 0, OnCopyReplayTapped);
        CopyReplayOutputStreamButton = Choice("OUTPUT", 1, OnCopyReplayOutputStream);
        CopyBattleStateButton = Choice("STATE", 2, OnCopyBattleStateTapped);

        Button Choice(string text, int place, Action onTap)
        {
            // The caption takes the first 100 units, and each place 172 and a gap of 10: place 2
            // starts at 464.
            var button = At(Shape.New<Button>(text, "button", this).Text(text), Align.MiddleLeft, 100 + place * 182, 0, 172, 88);
            button.Clicked.Add(onTap);
            return button;
        }
    }
}
