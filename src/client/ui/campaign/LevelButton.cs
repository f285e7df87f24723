/*
 * Draws one battle's button on a campaign map, with a row of three stars below it. Create builds
 * the child images once; Show then stores the index, the lock and the reward, and hands the look
 * to UpdateButtonState, which passes the star count on to StarRow. UpdateButtonState and
 * ShowUnlockSequence reuse the stored index and lock, so Show has to come before them. StarRow
 * either sets its stars at once or lights them one by one in a routine, and setting them at once
 * ends a running routine.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A battle on the map of a campaign: how it stands, and what was won there.</summary>
public sealed class LevelButton : MapButton
{
    /// <summary>
    /// Active, Current and CurrentJustUnlocked are drawn alike by UpdateButtonState.
    /// </summary>
    public enum State { Done = 0, Active = 1, Locked = 2, Current = 3, CurrentJustUnlocked = 4 }
    public enum Kind { Plain = 0, Tutorial = 1, Boss = 2 }

    private TextLabel _number = null!;
    private Image _lock = null!, _check = null!, _chance = null!, _boss = null!;
    private StarRow _stars = null!;
    /// <summary>
    /// Read by the handler of the chance picture when it runs, so Show replaces the reward without
    /// binding the handler again.
    /// </summary>
    private Reward? _reward;

    /// <summary>Nothing lies behind it yet.</summary>
    public bool IsLocked { get; private set; }
    /// <summary>
    /// Counts from 0 through the whole campaign, not within a part; the label shows one more.
    /// </summary>
    public int LocationIndex { get; private set; }

    /// <summary>None for that of its place on the map.</summary>
    internal string? Number { get; set; }

    /// <summary>Stars that can still be won there are dark, in place of unseen.</summary>
    internal bool ShowsMissingStars { set => _stars.ShowsMissing = value; }

    public static LevelButton Create(EngineObject parent, UserProgression player, Action<LevelButton> onTap)
    {
        var it = Create("Level", parent, onTap);
        it._number = Text("", "display", it.Button, Align.MiddleCenter, 0, 2, Size, Size * 0.7f, Align.MiddleCenter);
        // Where stars will be.
        it._lock = Sign("lock", "muted", it.Button, Align.LowerCenter, 0, -12, Size * 0.34f);
        it._check = Sign("check", "text", it.Button, Align.LowerCenter, 0, -12, Size * 0.34f);
        it._boss = Sign("crown", "gold", it.Button, Align.UpperCenter, 0, 20, Size * 0.4f);
        it._stars = StarRow.Create(it.Button);
        it._chance = Picture(null, it.Button, Align.UpperRight, 12, 10, 42, 42);
        // The frame reaches 3 units beyond the picture and ignores the pointer, so that only the
        // picture itself reacts.
        Shape.New<Image>("Frame", "frame", it._chance).Stretch(-3, -3, -3, -3).RaycastTarget = false;
        it._chance.RaycastTarget = true;
        it._chance.Tell(() =>
        {
            if (it._reward is { } reward) RewardWidget.ShowTooltip(it._chance.SceneObject, reward, LootSource.Chance, null, it.Tooltips(), player);
        });
        return it;
    }

    /// <param name="isOutOfBattleTokens">It can still be looked at.</param>
    /// <param name="chanceReward">Only those that nobody is sure to get are shown.</param>
    public void Show(int locationIndex, State state, Kind kind, int stars, bool isLocked, PossibleReward chanceReward, bool isOutOfBattleTokens)
    {
        (LocationIndex, IsLocked) = (locationIndex, isLocked);
        // Tests and tutorials find it by its number.
        Button.TaughtAs(TutorialType.CampaignLevelButton, $"{locationIndex + 1}").SceneObject.Name = $"Level{locationIndex + 1}";
        // A reward from any other source becomes null here, which leaves the sprite null and hides
        // the picture below.
        _reward = chanceReward is { Source: LootSource.Chance } ? chanceReward.Reward : null;
        var (sprite, color) = _reward == null ? default : RewardWidget.PictureOf(_reward);
        _chance.SceneObject.SetActive(sprite != null);
        (_chance.Sprite, _chance.Color) = (sprite, state == State.Locked || isOutOfBattleTokens ? new(0.42f, 0.45f, 0.6f) : color);
        // A lock outranks what the caller passed: Done with 3 stars is drawn as Locked with none.
        UpdateButtonState(isLocked ? State.Locked : state, kind, isLocked ? 0 : stars, isOutOfBattleTokens);
    }

    /// <summary>
    /// Leaves the chance picture alone, as only Show sets that.
    /// </summary>
    public void UpdateButtonState(State state, Kind kind, int stars, bool isOutOfBattleTokens)
    {
        var isCurrent = state is State.Active or State.Current or State.CurrentJustUnlocked;
        // Missing tokens outrank the state: even the current battle gets the dark plate then,
        // though ShowAsNext below still marks it.
        Button.Get<Image>()!.Style(isCurrent && !isOutOfBattleTokens ? "plate.next" : state == State.Locked || isOutOfBattleTokens ? "plate.dark" : "plate.won");
        var isLearned = kind == Kind.Tutorial && state == State.Done;
        _number.Text = Number ?? $"{LocationIndex + 1}";
        (_number.FontSize, _number.OutlineWidth) = (50, 3);
        _number.In(state == State.Locked || isLearned || isOutOfBattleTokens ? "muted" : "text");
        // Follows the stored lock and not the state: a battle that is merely not reached yet is
        // State.Locked, with a dark plate but no lock sign.
        _lock.SceneObject.SetActive(IsLocked);
        _check.SceneObject.SetActive(kind == Kind.Tutorial);
        // A tutorial shows a book until it is done, then a check.
        _check.Sprite = Theme.Icon(isLearned ? "check" : "book");
        _boss.SceneObject.SetActive(kind == Kind.Boss);
        _boss.Color = Theme.Color(isOutOfBattleTokens ? "muted" : "gold");
        // This ends a running star sequence, so a sequence has to start after the button's state
        // was updated.
        _stars.Show(kind == Kind.Tutorial ? 0 : stars, isOutOfBattleTokens);
        ShowAsNext(isCurrent);
    }

    public void ShowStars(int stars, bool isTutorial = false) => _stars.Show(isTutorial ? 0 : stars);

    /// <summary>How long <see cref="ShowStarSequence"/> takes.</summary>
    public static float GetSecondsOfStars(int amount, float before = StarRow.BeforeStars) => StarRow.GetSeconds(amount, before);

    /// <summary>Those that were won come one after the other.</summary>
    public void ShowStarSequence(int fromStars, int toStars, float before = StarRow.BeforeStars) => _stars.ShowSequence(fromStars, toStars, before);

    public void StopAnimationsAndSetStars(int stars) => _stars.Show(stars);

    /// <summary>It is the next one now.</summary>
    public void ShowUnlockSequence(Kind kind)
    {
        // The lock sign still follows the last Show, so that call must already have cleared
        // IsLocked.
        UpdateButtonState(State.CurrentJustUnlocked, kind, 0, isOutOfBattleTokens: false);
        Button.Pop(from: 1.8f);
    }
}

/// <summary>The stars of a battle below its place on a map; mostly not there before one is won.</summary>
public sealed class StarRow : Behaviour
{
    /// <summary>
    /// The row in Create is 90 wide, 30 for each star, so its width has to change along with this
    /// number.
    /// </summary>
    private const int AllStars = 3;
    internal const float BeforeStars = 0.3f;
    private const float BetweenStars = 0.2f;

    private readonly Image[] _stars = new Image[AllStars];
    private SceneObject _row = null!;
    /// <summary>
    /// Stays set after a sequence has ended, which is why ShowSequence asks for Done and not just
    /// for null.
    /// </summary>
    private Routine? _routine;

    /// <summary>Also before one is won.</summary>
    internal bool ShowsMissing { get; set; }

    public static StarRow Create(EngineObject button)
    {
        // The routine runs on, however few stars there are.
        var it = Shape.New<RectTransform>("StarRow", "", button).Stretch().SceneObject.Add<StarRow>();
        var row = At(Shape.New<RectTransform>("Stars", "", it), Align.LowerCenter, 0, -22, 90, 30);
        it._row = row.SceneObject;
        // Dark stars go in first, as rims behind the coloured ones. Both kinds share a centre: -3
        // + 36 / 2 and 2 + 26 / 2 are both 15.
        for (var i = 0; i < AllStars; i++) Sign("star", "ink", row, Align.MiddleLeft, i * 30 - 3, 0, 36);
        for (var i = 0; i < AllStars; i++) it._stars[i] = Sign("star", "gold", row, Align.MiddleLeft, i * 30 + 2, 0, 26);
        return it;
    }

    /// <summary>Ends a sequence.</summary>
    /// <param name="isGrey">Nothing can be won there now.</param>
    public void Show(int stars, bool isGrey = false)
    {
        Stop(_routine);
        Light(stars, isGrey);
    }

    /// <summary>How long <see cref="ShowSequence"/> takes.</summary>
    public static float GetSeconds(int amount, float before = BeforeStars) => before + (amount - 1) * BetweenStars + Motion.Slow;

    /// <summary>Those that were won come one after the other.</summary>
    /// <param name="before">Seconds until the first.</param>
    public void ShowSequence(int from, int to, float before = BeforeStars)
    {
        // A running sequence goes on and the new call is dropped. This is checked before Show,
        // which would stop the routine.
        if (_routine is { Done: false })
        {
            Log.Write(LogKind.Warning, "Star increase animation is already playing");
            return;
        }
        if (!IsRise(from, to)) return;
        // Sets the starting stars at once, so they are already right during the first wait.
        Show(from);
        _routine = Run(Steps());

        IEnumerator Steps()
        {
            if (before > 0) yield return new WaitSeconds(before);
            // Starting from 0 stars, Show has hidden the row unless missing stars are shown.
            _row.SetActive(true);
            for (var star = from; star < to; star++)
            {
                _stars[star].Color = Theme.Color("gold");
                _stars[star].Pop(from: 3);
                SoundPlayer.Instance?.OnCampaignScreenVictoryStar(star);
                // The waits add up to GetSeconds: from 1 to 3 stars that is 0.3 + 0.2 +
                // Motion.Slow, the same as for an amount of 2.
                yield return new WaitSeconds(star + 1 < to ? BetweenStars : Motion.Slow);
            }
            Light(to);
        }
    }

    /// <summary>
    /// True only for a real rise within range. From 1 to 3 passes; from 2 to 2 logs a warning; from
    /// 0 to 0 logs an error, as the target must be at least 1.
    /// </summary>
    private static bool IsRise(int fromStars, int toStars)
    {
        const string Where = "Campaign level button:";
        var fault = fromStars is < 0 or > AllStars ? $"{Where} {nameof(fromStars)} has the illegal value {fromStars}"
            : toStars is < 1 or > AllStars ? $"{Where} {nameof(toStars)} has the illegal value {toStars}"
            : toStars < fromStars ? $"{Where} {nameof(fromStars)} is greater than {nameof(toStars)} ({fromStars})" : null;
        if (fault != null) Log.Write(LogKind.Error, fault);
        else if (toStars == fromStars) Log.Write(LogKind.Warning, $"{Where} {nameof(fromStars)} equals {nameof(toStars)} ({fromStars}), nothing to do here.");
        return fault == null && toStars > fromStars;
    }

    /// <summary>
    /// Does not stop the routine, because the routine itself ends with this call. With 2 stars,
    /// indices 0 and 1 are lit and index 2 stays dark; isGrey changes only the lit ones.
    /// </summary>
    private void Light(int stars, bool isGrey = false)
    {
        _row.SetActive(stars > 0 || ShowsMissing);
        for (var i = 0; i < AllStars; i++) _stars[i].Color = Theme.Color(i >= stars ? "panelHigh+10" : isGrey ? "muted" : "gold");
    }
}
