using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A group of the collection with its name. For a faction it also has its icon and colours, and a tap explains the faction.</summary>
public sealed partial class KalnHeroCollectionFaction : PoolableWidget
{
    private RectTransform _head = null!;
    private Image _factionIcon = null!;
    private TextLabel _factionName = null!, _count = null!;
    private LongList<WrappedHeroWidget, HeroWidgetData> _cards = null!;
    private string? _factionId;

    /// <param name="strangers">The number of empty places for heroes that are still to come. They stand before the machines of war.</param>
    public void Load(string factionId, List<IUnitModel> units, Func<IUnitModel, HeroWidgetData> card, bool isUnlocked, int strangers, Action<HeroWidgetData, IUnitModel> onStrangerTapped)
    {
        Show(units, card, KalnLocalization.Units.FactionNameTerm(factionId));
        if (strangers > 0)
        {
            var empty = Enumerable.Range(0, strangers).Select(_ => new HeroWidgetData { onHeroTapped = onStrangerTapped, buttonSoundType = ButtonSoundGlobalConfigType.General });
            _cards.Show([.. units.Where(unit => !unit.IsMachineOfWar()).Select(card), .. empty, .. units.Where(unit => unit.IsMachineOfWar()).Select(card)]);
        }
        _factionId = factionId;
        _factionIcon.SceneObject.SetActive(true);
        _factionIcon.Sprite = KalnVisuals.FactionSprite(isUnlocked ? factionId : null);
        _factionName.Color = Color.Lerp(KalnVisuals.FactionColor(factionId).Primary, Color.White, 0.75f);
        _count.Text = Numbers.Write(units.Count(unit => !unit.IsLocked()), units.Count + strangers);
    }

    /// <param name="card">Gets the data of a unit's card.</param>
    /// <param name="name">The title; empty for none.</param>
    public void Show(List<IUnitModel> units, Func<IUnitModel, HeroWidgetData> card, string name = "")
    {
        _factionId = null;
        _head.SceneObject.SetActive(name != "");
        _factionIcon.SceneObject.SetActive(false);
        _factionName.Say(name);
        _factionName.Color = Engine.Views.Theme.Color("text");
        _count.Text = Numbers.Write(units.Count);
        _cards.Show(units.Select(card));
    }

    protected override void Build()
    {
        var stack = this.AsStack(10);
        _head = Row(stack, 12).RectTransform;
        _factionIcon = Sign("flag", "white", _head, 52);
        _factionName = Text("", "heading", _head).Rim().Grow();
        _count = Text("", "caption", _head).Rim().In("text");
        _head.Tell(HandleOnTapped);
        // The list fills its cards bit by bit, as each portrait has to be rendered first.
        _cards = new(this, Menus, stack, KalnHeroCollectionScreen.CardWidth, KalnHeroCollectionScreen.CardHeight);
    }

    public override void ReturnToPool()
    {
        _cards.Clear();
        base.ReturnToPool();
    }

    private void HandleOnTapped()
    {
        if (_factionId is { } faction)
            TooltipManager!.ShowTitleDescription(_head.SceneObject, ArrowPosition.Down, (title, description) =>
            {
                KalnLocalization.Units.FactionName(title, faction);
                KalnLocalization.Units.FactionDescription(description, faction);
            });
    }
}
