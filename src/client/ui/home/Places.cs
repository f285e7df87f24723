using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Where on a page somebody wants to go. A page takes part by being an IOpensAt of its place.

/// <param name="PortalView">The usual portal first, then those of events.</param>
public sealed record ShopPlace(string? DisplayLocation = null, ShopProduct? Product = null, int PortalView = 0);

/// <summary>On the page of all heroes.</summary>
public sealed record HeroPlace(string UnitId);

/// <param name="SortedModels">Those among whom the player turns over the pages.</param>
public sealed record HeroDetailsPlace(IReadOnlyList<IUnitModel> SortedModels, int ModelIndex);

public sealed record ElderShopPlace(int Tab, string? ProductId, string? DisplayLocation);
public sealed record GuildPlace(GuildScreenTabType Tab, string? ProductId, string? DisplayLocation);
public sealed record QuestPlace(IQuestModel? Quest);
public sealed record BattlePassPlace(bool FromMissions, IQuestModel? Quest);
public sealed record DoduvAdoPlace(string? EntryId, HeadlineDTO? Headline);

/// <param name="Battle">None for the next one.</param>
public sealed record CampaignPlace(CampaignType Type, string? CampaignId, CampaignAddress? Battle);

/// <summary>For the arena, the guild boss, and the event of a new hero.</summary>
public sealed record RankingPlace(bool ShowLeaderboard);

/// <summary>For the waves and the treasure beach.</summary>
public sealed record TrackPlace(WhereToFindSource Source, int? TrackIndex);

public sealed record GuildWarPlace(bool GoToShop, string? ProductId, string? DisplayLocation, bool ComesFromBattle);
public sealed record CampaignEventPlace(CampaignEventBattleLocation? Location);
