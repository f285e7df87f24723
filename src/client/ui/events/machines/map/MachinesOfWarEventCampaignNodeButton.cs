using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A battle, gift or chest on the map of a machine's tier. What can be done next is gold, what makes stronger green, and what was left behind dark.</summary>
public sealed class MachinesOfWarEventCampaignNodeButton : MapButton
{
    private const float ChallengeAbove = 60, ChallengeBeside = 80;

    private TextLabel _number = null!;
    private Image _sign = null!, _picture = null!, _challenge = null!, _challengeSign = null!, _tick = null!;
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
        it._tick = Tick(it.Button, Align.UpperRight, 6, 8, 40);
        return it;
    }

    internal void Show(MachinesOfWarStop stop)
    {
        var (state, isGift) = (stop.State, stop.Gift != null);
        Shown = stop;
        // Tests and tutorials find it by its number.
        Button.SceneObject.Name = $"Node{stop.Index}";
        var (isNext, isDone, isLeft) = (state == MachineOfWarMapNodeState.Available, state == MachineOfWarMapNodeState.Completed, state == MachineOfWarMapNodeState.Discarded);
        Button.Get<Image>()!.Style(isNext ? "plate.next" : isLeft ? "plate.dark" : isGift ? "plate.uncommon" : stop.Chest != null ? "plate.legendary" : isDone ? "plate.won" : stop.IsBoss ? "plate.enemy" : "plate");
        var ink = isNext ? "goldText" : isLeft ? "muted" : "text";
        _number.SceneObject.SetActive(stop.Battle != null && !stop.IsBoss);
        _number.Text = stop.Number;
        _number.In(ink).OutlineWidth = isNext ? 0 : 3;
        _sign.SceneObject.SetActive(isGift || stop.IsBoss);
        (_sign.Sprite, _sign.Color) = (stop.Gift is { } gift ? KalnVisuals.MowEnhancementSign(gift.Type) : Theme.Icon("crown"), Theme.Color(ink));
        _picture.SceneObject.SetActive(stop.Chest != null);
        if (stop.Chest is { } chest) (_picture.Sprite, _picture.Color) = (ThingArt.Get(chest.Collected ? "chest.open" : "chest", ChestLook.ColorOf(chest.ChestType)), isLeft || chest.Collected ? new(0.55f, 0.58f, 0.7f) : Color.White);
        _challenge.SceneObject.SetActive(stop.Battle?.CampaignBattleType == CampaignBattleType.challenge);
        _challenge.Style(isLeft ? "plate.dark" : "plate.enemy");
        _challengeSign.Color = Theme.Color(isLeft ? "muted" : "text");
        _tick.SceneObject.SetActive(isDone || stop.Chest?.Collected == true);
        _stars.Show(stop.Stars);
        ShowAsNext(isNext);
    }

    /// <summary>Above a node stands the machine when the run is there; the mark of a challenge makes room for it.</summary>
    internal void MakeRoom(bool isMachineHere) => _challenge.RectTransform.AnchoredPosition = isMachineHere ? new(-ChallengeBeside, 0) : new(0, ChallengeAbove);

    internal void ShowStars(int stars) => _stars.Show(stars);
    internal void ShowStarSequence(int fromStars, int toStars) => _stars.ShowSequence(fromStars, toStars);

    /// <summary>What has just become possible, or was just done, is not overlooked.</summary>
    internal void ShowChange(MachinesOfWarStop stop)
    {
        Show(stop);
        if (stop.State == MachineOfWarMapNodeState.Available) Button.Pop(from: 1.8f);
        else if (stop.State == MachineOfWarMapNodeState.Completed) _tick.Pop(from: 2.4f);
    }
}
