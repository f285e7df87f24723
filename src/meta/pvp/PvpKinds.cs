/*
 * Names the outcomes and states of PvP battles, replays, seasons and leagues, with explicit
 * numbers that do not depend on member order.
 */
namespace KalnMeta;

public enum GameEndedReason { Default = 0, Disconnect = 1, Surrender = 2, OutOfSync = 3, Aborted = 4 }

public enum PostReplayResult { Success = 0, Error = 1 }

public enum FetchReplayResult { Success = 0, Error = 1 }

public enum PvpSeasonCycleStep { BeforeStart = 0, Running = 1, Ending = 2, DidEnd = 3, PendingSeasonEndReward = 4 }

public enum LeagueChangeStatus { Unranked = 0, Up = 1, Stay = 2, Down = 3 }
