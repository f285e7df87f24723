using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnHeroDetailsScreen> heroDetails => field ??= Create<KalnHeroDetailsScreen>(it => it.Init(Player));
}

/// <summary>One hero or machine of war on a stage, with all that makes it stronger. The player turns over to the next one, round and round.</summary>
[Route(ScreenType.HeroDetails)]
public sealed partial class KalnHeroDetailsScreen : PageScreen, IOpensAt<HeroDetailsPlace>
{
    private UserProgression _player = null!;
    private IReadOnlyList<IUnitModel> _unitModels = [];
    private IUnitModel _currentUnit = null!;
    private PageStage _stage = null!;

    /// <summary>Grows and shrinks without bound as the player turns over.</summary>
    private int _page;

    private TextLabel _unitName = null!, _unitTitle = null!, _rarityText = null!;
    private Image _rarity = null!;
    private UnitStarsAndLaurels _starsAndLaurels = null!;

    protected override string? Title => "";

    public void Init(UserProgression player) => _player = player;

    public IUnitModel GetCurrentUnit() => _currentUnit;

    /// <summary>Comes before the page shows itself.</summary>
    public void OpenAt(HeroDetailsPlace place) => (_unitModels, _page) = (place.SortedModels, place.ModelIndex);

    public override void Show()
    {
        if (_unitModels.Count == 0) _unitModels = [.. _player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower))];
        base.Show();
    }

    public void OnNextHeroPressed() => Turn(1);
    public void OnPreviousHeroPressed() => Turn(-1);

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void Build()
    {
        BuildHeader();
        var sheet = Shape.New<Image>("Sheet", "sheet", Body).Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
        (sheet.RaycastTarget, sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        BuildXp();
        BuildStats();
    }

    protected override void Fill()
    {
        _currentUnit = _unitModels[Wrap(_page)];
        _stage.Show(_currentUnit.Id);
        ShowHeader();
        RefreshStats();
        RefreshPower();
        ShowXp(_currentUnit);
    }

    /// <summary>After the last hero follows the first.</summary>
    private int Wrap(int page) => (page % _unitModels.Count + _unitModels.Count) % _unitModels.Count;

    private void Turn(int by)
    {
        _page += by;
        Refresh();
    }

    private void BuildHeader()
    {
        _unitName = Text("", "display", Head, Align.UpperLeft, 4, 6, 620, 104).Rim(5);
        _unitName.MinSize = 50;
        _unitTitle = Text("", "body", Head, Align.UpperLeft, 6, -92, 640, 40).Rim().In("gold+30");
        var below = At(Row(Head, 14), Align.UpperLeft, 4, -138, 640, 48);
        below.ChildAlignment = Align.MiddleLeft;
        _starsAndLaurels = UnitStarsAndLaurels.Create(below);
        var rarity = Row(below, 0, "pill");
        rarity.Padding = new(18, 18, 4, 4);
        (_rarity, _rarityText) = (rarity.Get<Image>()!, Text("", "body", rarity));
        var power = At(Row(Head, 6), Align.UpperRight, -4, 6, 420, 104).Tap(HandleOnPowerTapped);
        power.ChildAlignment = Align.MiddleRight;
        Sign("energy", "gold", power, 64);
        _power = Text("", "display", power).Rim(5).In("gold");
        Text("UI/Unit_Power", "body", Head, Align.UpperRight, -6, -92, 200, 40, Align.MiddleRight).Rim().In("muted+30");
        foreach (var (sign, corner, turn) in new[] { ("left", Align.LowerLeft, (Action)OnPreviousHeroPressed), ("right", Align.LowerRight, OnNextHeroPressed) })
        {
            var button = At(Shape.New<Button>(sign, "button.clear", Head), corner, corner == Align.LowerLeft ? -12 : 12, 0, 104, 104).Tap(turn);
            Sign(sign, "ink/80", button, Align.MiddleCenter, 0, -3, 84);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 0, 80);
        }
    }

    private void ShowHeader()
    {
        var isKnown = _currentUnit.GetLockedType() != UnitLockedType.ComingSoon;
        _unitName.Say(isKnown ? KalnLocalization.Units.UnitShortNameTerm(_currentUnit.Id) : "UI/ComingSoon");
        _unitTitle.Say(isKnown ? KalnLocalization.Units.UnitTitleTerm(_currentUnit.Id) : "");
        _starsAndLaurels.Show(_currentUnit.GetCurrentStarLevel());
        var rarity = _currentUnit.GetRarity() ?? UnitRarity.Common;
        _rarity.Style($"pill.{rarity}".ToLowerInvariant());
        _rarityText.Say($"Upgrades/RarityName_{rarity}");
    }
}
