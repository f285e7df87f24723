/*
 * Shows one stop of the map as a plate with a number, sign or chest picture, and with marks for a
 * challenge, stars and completion. Create builds all parts once, and Show switches and colours
 * them for a stop, so that the map can reuse a button for another node. ShowChange does the same
 * with an animation. Shown keeps the stop displayed last, and the map compares it with new data to
 * find what has changed.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The button of a battle, enhancement or chest on the map of a machine's tier. The next nodes are gold, enhancements green. Won battles are dark and have a lock, nodes on a way that was not taken are only dark.
/// </summary>
public sealed class MachinesOfWarEventCampaignNodeButton : MapButton
{
    private const float ChallengeAbove = 60, ChallengeBeside = 80, BeforeLight = 0.3f;

    private TextLabel _number = null!;
    private Image _sign = null!, _picture = null!, _challenge = null!, _challengeSign = null!, _tick = null!, _lock = null!;
    private StarRow _stars = null!;

    internal MachinesOfWarStop Shown { get; private set; } = null!;

    internal static MachinesOfWarEventCampaignNodeButton Create(EngineObject parent, Action<MachinesOfWarEventCampaignNodeButton> onTap, Action<MachinesOfWarEventCampaignNodeButton> onRest)
    {
        var it = Create("Node", parent, onTap);
        it.Button.TellAtRest(() => onRest(it));
        it._number = Text("", "display", it.Button, Align.MiddleCenter, 0, 2, Size, Size * 0.7f, Align.MiddleCenter);
        it._number.FontSize = 50;
        it._sign = Sign("crown", "text", it.Button, Align.MiddleCenter, 0, 3, Size * 0.54f);
        it._picture = Picture(null, it.Button, Align.MiddleCenter, 0, 6, Size * 0.86f, Size * 0.86f);
        it._challenge = Panel("plate.enemy", it.Button, Align.UpperCenter, 0, ChallengeAbove, 76, 66).NameAtRest("UI/MoW_Map_Challenge_Title", "UI/MoW_Map_Challenge_Text");
        it._challengeSign = Sign("devil", "text", it._challenge, Align.MiddleCenter, 0, 2, 48);
        it._stars = StarRow.Create(it.Button);
        // The tick and the lock share one corner. They can't meet, because Show gives the tick to
        // completed enhancements and the lock to completed battles.
        it._tick = Tick(it.Button, Align.UpperRight, 6, 8, 40);
        it._lock = Sign("lock", "text", it.Button, Align.UpperRight, 6, 8, 40);
        return it;
    }

    internal void Show(MachinesOfWarStop stop)
    {
        var (state, isGift) = (stop.State, stop.Gift != null);
        Shown = stop;
        // Tests and tutorials find the button by this name.
        Button.SceneObject.Name = $"Node{stop.Index}";
        // A chest always looks the same, as it opens by itself.
        var (isNext, isDone, isLeft) = stop.Chest != null ? default : (stop.IsNext, state == MachineOfWarMapNodeState.Completed, state == MachineOfWarMapNodeState.Discarded);
        // A collected enhancement does not count as won, so it keeps its green plate and gets a
        // tick instead of turning dark.
        var isWon = isDone && !isGift;
        // The order decides when several apply: an enhancement that is next is gold and not green,
        // and a discarded one is dark.
        Button.Get<Image>()!.Style(isNext ? "plate.next" : isLeft || isWon ? "plate.dark" : isGift ? "plate.uncommon" : stop.Chest != null ? "plate.legendary" : "plate");
        var ink = isNext ? "goldText" : isLeft || isWon ? "muted" : "text";
        _number.SceneObject.SetActive(stop.Battle != null);
        _number.Text = stop.Number;
        // The gold text of the next node goes without an outline; the other inks have one of 3.
        _number.In(ink).OutlineWidth = isNext ? 0 : 3;
        _sign.SceneObject.SetActive(isGift);
        if (stop.Gift is { } gift) (_sign.Sprite, _sign.Color) = (KalnVisuals.MowEnhancementSign(gift.Type), Theme.Color(ink));
        _picture.SceneObject.SetActive(stop.Chest != null);
        // The colour of the chest is already in the picture, so the image itself stays white and
        // does not tint it.
        if (stop.Chest is { } chest) (_picture.Sprite, _picture.Color) = (ThingArt.Get(chest.Collected ? "chest.open" : "chest", ChestLook.ColorOf(chest.ChestType)), Color.White);
        _challenge.SceneObject.SetActive(stop.Battle?.CampaignBattleType == CampaignBattleType.challenge);
        _challenge.Style(isLeft ? "plate.dark" : "plate.enemy");
        _challengeSign.Color = Theme.Color(isLeft ? "muted" : "text");
        _tick.SceneObject.SetActive(isDone && isGift);
        _lock.SceneObject.SetActive(isWon);
        _stars.Show(stop.Stars);
        ShowAsNext(isNext);
    }

    /// <summary>Moves the mark of a challenge aside while the machine stands above the node.</summary>
    internal void MakeRoom(bool isMachineHere) => _challenge.RectTransform.AnchoredPosition = isMachineHere ? new(-ChallengeBeside, 0) : new(0, ChallengeAbove);

    /// <summary>
    /// Sets the stars without changing Shown, so the page can keep the old number until the gained
    /// stars are animated.
    /// </summary>
    internal void ShowStars(int stars) => _stars.Show(stars);
    internal void ShowStarSequence(int fromStars, int toStars) => _stars.ShowSequence(fromStars, toStars);

    /// <summary>Animates the change to the node's new state.</summary>
    internal void ShowChange(MachinesOfWarStop stop)
    {
        // This comes first, as it sets Shown, which LightUp reads later, and switches on the tick
        // or lock that pops below.
        Show(stop);
        if (stop.State == MachineOfWarMapNodeState.Available)
        {
            Button.Pop(from: 1.8f);
            // Show has just lit the node if it is next. The light goes out here and returns after
            // 0.3 seconds, following the pop.
            ShowLight(false);
            Run(LightUp());
        }
        else if (stop.State == MachineOfWarMapNodeState.Completed) (stop.Gift != null ? _tick : _lock).Pop(from: 2.4f);

        IEnumerator LightUp()
        {
            yield return new WaitSeconds(BeforeLight);
            // Reads Shown instead of the captured stop, so that a newer Show during the wait
            // decides about the light.
            ShowLight(Shown.IsNext);
        }
    }
}
