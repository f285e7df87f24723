// Apart from the theme of the screens, which has the same name.
namespace KalnClient.Boards;

public enum Theme { desert = 0, temperate = 1, arctic = 2, voyamere = 3, mars = 4 }
