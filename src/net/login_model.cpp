#include "net/login_model.h"

namespace Game {

LoginModel::LoginModel() = default;

}  // namespace Game
