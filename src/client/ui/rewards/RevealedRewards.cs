using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The row below the rewards that are revealed one by one: those that have come so far, and the number of those to come.</summary>
internal sealed class RevealedRewards : Behaviour
{
    /// <summary>The greatest number of tiles. Further rewards are only counted.</summary>
    public const int Most = 10;

    private const int MostInRow = 5;
    private const float TileWidth = 176, TileHeight = 184, SmallTileHeight = 136;

    private IWidgetOwner _owner = null!;

    /// <param name="owner">The screen, which returns the tiles to the pool before each reveal.</param>
    public static RevealedRewards Create(EngineObject parent, IWidgetOwner owner)
    {
        var it = Shape.New<RectTransform>("Below", "", parent).SceneObject.Add<RevealedRewards>();
        it._owner = owner;
        return it;
    }

    public void Clear()
    {
        foreach (var old in RectTransform.Cast<Transform>().ToArray()) Destroy(old.SceneObject);
    }

    /// <param name="current">The index of the reward that is shown large.</param>
    /// <param name="rarityOf">Gets the rarity that the block of a reward has shown, which replaces the reward's own.</param>
    public void Show(IReadOnlyList<LootReward> rewards, int current, Func<int, Rarity?>? rarityOf = null)
    {
        Clear();
        var count = rewards.Count;
        if (count is > Most or 1) return;
        var (rows, height) = ((count + MostInRow - 1) / MostInRow, count > MostInRow ? SmallTileHeight : TileHeight);
        for (var i = 0; i < count; i++)
        {
            var inRow = Math.Min(MostInRow, count - i / MostInRow * MostInRow);
            var (x, y) = ((i % MostInRow - (inRow - 1) / 2f) * (TileWidth + 20), (rows - 1 - i / MostInRow) * (height + 16));
            var place = Slot("Place", this, Align.LowerCenter, x, y, TileWidth, height);
            if (i > current)
            {
                Sign("help", "muted", Shape.New<Image>("Slot", "slot", place).Stretch(), Align.MiddleCenter, 0, 0, height * 0.5f);
                continue;
            }
            var tile = _owner.WidgetPool!.GetTrackedInstance((Component)_owner, _owner.GuiId, _owner.WidgetPool.GetTemplate<RewardWidget>(TileWidth, height), place);
            tile.Size(TileWidth, height).Show(rewards[i], new() { Rarity = rarityOf?.Invoke(i) });
            if (i == current) Shape.New<Image>("Now", "frame.highlight", place).Stretch(-6, -6, -6, -6).RaycastTarget = false;
        }
    }
}
