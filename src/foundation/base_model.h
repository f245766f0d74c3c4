#pragma once

namespace Game {

/// Base of the feature models: plain objects that hold what the server has told about one feature.
class BaseModel {
 public:
  BaseModel() = default;
  virtual ~BaseModel() = default;
};

}  // namespace Game
